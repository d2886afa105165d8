/*
 * Lists the timed effects on show, each with its length and a function that starts it on a figure
 * or card. World, Card and Of build an entry from an effect type and its settings, while the two
 * shots go through Throw because they need a second figure and a projectile. FxSamplePlayer calls
 * Begin anew for each round with a fresh object. Helper objects from Mark are created below that
 * object's parent, which is the set that the player destroys after the round.
 */
using Fablemarch.Game.Kesto;
using Fablemarch.Game.Kesto.Fx.UI;

namespace Fablemarch.Tools;

/// <summary>
/// Sample of a timed effect: its duration, and the function that starts it on a figure or on a card of the interface.
/// </summary>
sealed record FxSample(string Name, string About, float Length, bool OnCard, Action<SceneObject> Begin)
{
    /// <summary>
    /// The placeholder takes a component name and, if needed, attributes after it, so
    /// FxThrowNTarget brings its own distance of 4 and the velocity still follows in the same
    /// element.
    /// </summary>
    const string Shot =
        """<object name="Shot" active="no"><FxEffect/><{0} velocity="2.5"/><Collider trigger="yes" radius="0.3"/><BoltEffect length="0"/></object>""";

    /// <summary>
    /// Has the same z as Right and as the figure that the player creates, so movement between the
    /// two runs along x only.
    /// </summary>
    static Vector3 Left => new(-0.9f, 0, -1);

    static Vector3 Right => new(1.3f, 0, -1);

    /// <summary>
    /// The player waits for the length given here before its pause, so it has to cover the effect's
    /// own time. FxDeactive acts after 1 of its 1.5 seconds, which leaves time to see that the
    /// figure is gone.
    /// </summary>
    public static IReadOnlyList<FxSample> All { get; } =
    [
        World<FxMove>("evenly from here to there", 1.5f, fx =>
        {
            fx._totalTime = 1.5f;
            fx._startPos = Left;
            fx._endPos = Right;
        }),
        World<FxAccMove>("ever faster", 1.5f, fx =>
        {
            fx._totalTime = 1.5f;
            fx._startPos = Left;
            fx._endPos = Right;
        }),
        World<FxMoveWithTransform>("from one mark to another", 1.5f,
            fx =>
            {
                fx._totalTime = 1.5f;
                fx._startMarker = Mark(fx.Object, Right);
                fx._endMarker = Mark(fx.Object, Left);
            }),
        World<FxScale>("grows", 1, fx =>
        {
            fx._totalTime = 1;
            fx._startScale = new(0.2f);
            fx._endScale = new(1.2f);
        }),
        World<FxRotate>("turns", 1.5f, fx =>
        {
            fx._totalTime = 1.5f;
            // Begins at the 180 degrees that the player gives each figure, so the turn starts
            // without a jump.
            fx._startRotate = new(0, 180, 0);
            fx._endRotate = new(0, 359, 0);
        }),
        World<FxShakeLoop>("trembles until it may stop", 1.5f, fx => Hover(fx, new(0.08f, 0, 0))),
        World<FxFlight>("takes off, hovers and lands", 2.5f, fx => Hover(fx, new(0, 0.1f, 0))),
        World<FxDampingShake>("is shaken and calms down", 2, fx => (fx._totalTime, fx._force) = (2, new(0.3f, 0, 0))),
        World<FxDeactive>("is gone after a second", 1.5f, fx => fx._delay = 1),
        new("Throw", "a shot that strikes when it arrives", 2, false,
            one =>
                Throw(one, nameof(FxThrow),
                    (from, shot, target) => FxEffectUtil.MakeThrowFxEffect(shot, from, target, true, 0, 0, false))),
        new("ThrowNTarget", "a shot through all in its way", 2, false,
            one =>
                Throw(one, nameof(FxThrowNTarget) + " isPenetration=\"yes\" distance=\"4\"",
                    (from, shot, target) => FxEffectUtil.MakeThrowNTarget(shot, from, [target], true, 0, 0, false))),
        World<FxArrow>("flies in an arc, for the eye alone", 1.5f,
            fx =>
            {
                fx.velocity = 2;
                fx._force = 2;
                fx.startPos = Left;
                fx.target = Mark(fx.Object, Right);
            }),
        World<FxShakeCamera>("the whole picture shakes", 1, fx => fx._force = new(0, 0.1f, 0)),
        World<FxDampingShakeCamera>("the same, and calms down", 1, fx => fx._force = new(0, 0.2f, 0)),
        World<FxZoom>("the camera goes near", 1, fx =>
        {
            // The camera isn't part of the set, so destroying the set doesn't undo the zoom; the
            // player resets the field of view before each round.
            fx._owner = fx.Loop.View.Main!.Object;
            fx._totalTime = 1;
            fx._targetFov = 20;
        }),
        Card<FxGlow>("fades in as a whole", 1, fx => (fx._totalTime, fx._endAlpha) = (1, 1)),
        Card<FxFadeIn>("comes out of the dark", 2, _ => { }),
        Card<FxFadeOut>("fades away", 2, _ => { }),
        Card<FxBound>("bounces", 3, fx => fx._force = 60),
        Card<FxSSDropBounce>("slides and is squashed", 2, fx => fx._distance = 60),
        Card<FxSSUpFade>("rises", 1, _ => { }),
    ];

    static FxSample World<T>(string about, float length, Action<T> set)
        where T : FxBase, new() => Of(about, length, onCard: false, set);

    /// <summary>Creates a sample that is shown on a card.</summary>
    static FxSample Card<T>(string about, float length, Action<T> set)
        where T : FxBase, new() => Of(about, length, onCard: true, set);

    /// <summary>
    /// Sets the fields before Execute, so that the effect starts with them. The name drops the
    /// first two letters of the type: FxMove becomes Move.
    /// </summary>
    static FxSample Of<T>(string about, float length, bool onCard, Action<T> set)
        where T : FxBase, new() => new(typeof(T).Name[2..], about, length, onCard, one =>
    {
        var fx = one.Add<T>();
        set(fx);
        fx.Execute();
    });

    /// <summary>Creates an object at a place.</summary>
    static SceneObject Mark(SceneObject near, Vector3 place)
    {
        var mark = new SceneObject("Mark", near.Parent);
        mark.Transform.Position = place;
        return mark;
    }

    static void Hover(FxShakeLoop fx, Vector3 force)
    {
        fx._force = force;
        // Clearing the flag lets the loop end. FxFlight has a length of 2.5, so 1 second remains
        // for its landing.
        fx.After(1.5f, () => fx._loop = false);
    }

    static void Throw(SceneObject one, string kind, Func<SceneObject, SceneObject, SceneObject, SceneObject?> make)
    {
        // The copy is made before Stand moves the original below its chest object, so that both
        // begin under the set. They face each other 2.2 apart.
        var target = Stand(one.Copy(one.Parent), Right, -Vector3.UnitX);
        target.Add<Collider>().Radius = 0.3f;
        make(Stand(one, Left, Vector3.UnitX), one.Loop.Templates.Read(Shot.Replace("{0}", kind)), target);
    }

    /// <summary>
    /// Places a figure below a new parent object at its chest, because shots fly between the positions of objects.
    /// </summary>
    static SceneObject Stand(SceneObject figure, Vector3 place, Vector3 facing)
    {
        // This object is returned instead of the figure, so the shot's start and the target's
        // collider are both 0.7 above the figure's position.
        var chest = Mark(figure, place + new Vector3(0, 0.7f, 0));
        chest.Transform.Face(facing);
        figure.Transform.Position = place;
        figure.Transform.Face(facing);
        figure.SetParent(chest);
        return chest;
    }
}
