/*
 * Runs timed effects on one scene object and checks its position, scale, rotation or colour, or
 * the camera, partway and at the end. An effect is added as a component, given its values and then
 * started by Execute, FxExecute or a queue; Seconds lets the game time pass. Effects on the same
 * object can overlap, which some tests use on purpose.
 */
using Fablemarch.Game.Kesto;

namespace Fablemarch.Game.Tests;

public sealed class TimedEffectTests : GameBed
{
    SceneObject thing = null!;

    [SetUp]
    public void Place()
    {
        thing = new SceneObject("Thing");
        thing.Transform.Position = new(1, 2, 3);
    }

    [Test]
    public void Queued_effect_starts_when_the_previous_one_ends()
    {
        var queue = thing.Add<FxQueue>();
        // The moves join up, from 0 to 1 and from 1 to 2 in one second each, so X alone tells how
        // far the queue has come.
        for (int i = 0; i < 2; i++)
        {
            var move = thing.Add<FxMove>();
            move._totalTime = 1;
            move._startPos = new(i, 0, 0);
            move._endPos = new(i + 1, 0, 0);
            queue._fxList.Add(move);
        }
        queue.Execute();
        Seconds(0.5f);
        Assert.That((thing.Transform.Position.X, queue._fxList[1].IsExecute()), Is.EqualTo((0.5f, false)));
        Seconds(1);
        // 1.5 seconds in, the second move is halfway. The tolerance leaves room for the handover
        // between the two.
        Assert.That(thing.Transform.Position.X, Is.EqualTo(1.5f).Within(0.05));
        Seconds(1);
        Assert.That(thing.Transform.Position.X, Is.EqualTo(2));
    }

    [Test]
    public void Flight_effect_ends_where_it_began()
    {
        var flight = thing.Add<FxFlight>();
        flight._force = new(0.2f, 0, 0);
        flight.Execute();
        Seconds(1.2f);
        Assert.That(thing.Transform.Position.Y, Is.EqualTo(3).Within(0.001));
        // Without the loop the effect finishes its current round and puts the object back exactly
        // where it was placed.
        flight._loop = false;
        Seconds(1);
        Assert.That(thing.Transform.Position, Is.EqualTo(new Vector3(1, 2, 3)));
    }

    [Test]
    public void Shake_effect_always_returns_to_the_original_place()
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        var shake = thing.Add<FxShakeCamera>(); // The effect starts automatically when it is added.
        shake._force = Vector3.One;
        // The first round breaks the shake off by deactivating the object, the second by starting
        // another shake over it. Both must leave the camera at the origin, with no offset added
        // up.
        for (int round = 0; round < 2; round++)
        {
            Seconds(0.3f);
            Assert.That(camera.Transform.Position, Is.Not.EqualTo(Vector3.Zero));
            // No time passes after this, so the camera has to be back at once.
            if (round == 0) thing.Active = false;
            else
            {
                shake.Execute(); // Starts another one before the first has ended.
                Seconds(1.1f);
            }
            Assert.That(camera.Transform.Position.Length(), Is.LessThan(0.00001));
            // Activating the object starts the shake again, which the next round relies on.
            thing.Active = true;
        }
    }

    [Test]
    public void Picture_fades_in_and_out()
    {
        var image = thing.Add<Image>();
        // Fading in goes from black to white and fading out lowers the alpha. Each takes about two
        // seconds, so after one second the value is near 128, half of 255.
        thing.FxExecute(thing.Add<FxFadeIn>());
        Assert.That(image.Color, Is.EqualTo(new Color(0, 0, 0)));
        Seconds(1);
        Assert.That(image.Color.R, Is.EqualTo(128).Within(5));
        Seconds(1.1f);
        Assert.That(image.Color, Is.EqualTo(Color.White));
        thing.FxExecute(thing.Add<FxFadeOut>());
        Seconds(1);
        Assert.That(image.Color.A, Is.EqualTo(128).Within(5));
        Seconds(1.1f);
        Assert.That(image.Color.A, Is.Zero);
    }

    [Test]
    public void Timed_effects_reach_their_final_values()
    {
        var camera = thing.Add<Camera>();
        // All four effects are started before any time passes, so they run side by side on the
        // same object.
        Run<FxGlow>(glow => (glow._startAlpha, glow._endAlpha) = (0, 1));
        Run<FxScale>(scale =>
        {
            scale._totalTime = 1;
            scale._startScale = Vector3.One;
            scale._endScale = new(3);
        });
        Run<FxRotate>(turn =>
        {
            turn._totalTime = 1;
            turn._startRotate = default;
            turn._endRotate = new(0, 90, 0);
        });
        Run<FxZoom>(zoom => zoom._totalTime = 1);
        Seconds(0.5f);
        // Halfway, the scale between 1 and 3 is 2. The field of view is at 20 on its way to 5.
        Assert.That((thing.Transform.LocalScale.X, camera.FieldOfView), Is.EqualTo((2, 20)));
        // Makes 1.1 seconds in total, just past the end of the effects, so the final values must
        // be exact and not overshoot.
        Seconds(0.6f);
        Assert.That((thing.Get<Group>()!.Alpha, thing.Transform.LocalScale.X, camera.FieldOfView),
            Is.EqualTo((1, 3, 5)));
        Assert.That(thing.Transform.LocalEuler.Y, Is.EqualTo(90).Within(0.001));
    }

    [Test]
    public void Interface_effects_slide_and_bounce_an_element()
    {
        var rect = thing.Add<Rect>();
        rect.Offset = new(10, 0);
        Run<Kesto.Fx.UI.FxSSUpFade>(_ => { });
        Seconds(1.1f);
        Assert.That(rect.Offset, Is.EqualTo(new Vector2(10, 50)));
        // Starts from where the slide ended, (10, 50), and leaves the element 5 further along X.
        Run<Kesto.Fx.UI.FxSSDropBounce>(_ => { });
        Seconds(0.5f);
        // While it bounces, the element is stretched along one axis as much as it is squeezed
        // along the other, so the product of the scales stays 1.
        Assert.That(thing.Transform.LocalScale.X * thing.Transform.LocalScale.Y, Is.EqualTo(1).Within(0.001),
            "the area stays the same");
        Seconds(1.6f);
        Assert.That(rect.Offset, Is.EqualTo(new Vector2(15, 50)));
    }

    /// <summary>
    /// Applies the settings between adding and starting the effect, so that Execute already finds
    /// them.
    /// </summary>
    void Run<T>(Action<T> set) where T : FxBase, new()
    {
        var fx = thing.Add<T>();
        set(fx);
        fx.Execute();
    }
}
