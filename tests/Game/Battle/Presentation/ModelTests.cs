/*
 * Guards the shapes and movements of figures in two ways. Two tests turn meshes and poses into
 * lines of rounded numbers and leave the comparison to RecordedLines; the others hold a clip at
 * chosen moments and check the places of hands, arms or feet against limits. A figure is set up in
 * the same order throughout: Figure, ClipPlayer on the same object, then the model, and only then
 * a clip.
 */
using System.Globalization;

namespace Fablemarch.Game.Tests;

/// <summary>
/// Compares figures and places that together use nearly all kinds of parts, and the movements of the figures, with
/// recorded summaries. After an intended change, record them again:
/// <code>GOLDEN=new dotnet test tests/Game --filter ModelTests</code>
/// </summary>
public sealed class ModelTests : GameBed
{
    /// <summary>
    /// The order matters for the recorded movements: a clip is recorded with the first figure that
    /// has it. A name that is added or moved towards the front can thus change lines of other
    /// figures.
    /// </summary>
    static readonly string[] figures = ["colossus", "hare_12", "keepsake_4", "xiangyu", "jabberwock", "bobbin",
        "mouseking", "pussinboots", "bighush", "yeti"],
        places = ["league", "campfire", "stage_5:2", "stage_9:2"];

    [Test]
    public void Figures_and_places_look_as_recorded() => RecordedLines.Compare("models.txt",
        [.. figures.Select(name => Describe(name, Loop.Assets.Load<Model>(name)!)),
            .. places.Select(name => Describe(name, Loop.Assets.Load<Stage>(name)!))]);

    [Test]
    public void Figures_move_as_recorded()
    {
        float[] moments = [0.2f, 0.5f, 0.8f]; // As shares of the clip's length.
        // Holds one line for each clip name. Ordinal sorting makes the order of the lines
        // independent of the culture and of the order of the figures.
        var seen = new SortedDictionary<string, string>(StringComparer.Ordinal);
        foreach (string name in figures)
        {
            var figure = new SceneObject(name).Add<Figure>();
            var player = figure.Object.Add<ClipPlayer>();
            figure.Model = Loop.Assets.Load<Model>(name)!;
            foreach (string clip in figure.Model.ClipNames.Where(clip => !seen.ContainsKey(clip)))
            {
                var state = player.Play(clip, StopMode.All)!;
                state.EaseSeconds = 0; // Otherwise the figure would still be in the pose of the last clip.
                seen[clip] =
                    $"{clip} of {name}: {string.Join(RecordedLines.Separator, moments.Select(moment => DescribePose(moment * state.Length)))}";

                string DescribePose(float time)
                {
                    state.Time = time;
                    var sum = Vector3.Zero;
                    // Transforms (1, 1, 1) rather than the origin, because the origin would show
                    // only the shift of a bone, and not its rotation or scale.
                    foreach (var bone in figure.Bones) sum += Vector3.Transform(Vector3.One, bone);
                    return Line($"{sum:0.0}");
                }
            }
        }
        RecordedLines.Compare("movements.txt", [.. seen.Values]);
    }

    /// <param name="side">Side of the arm that holds the weapon.</param>
    [TestCase("annebonny", "R")]
    [TestCase("atalanta", "L")]
    public void Shooters_aim_ahead(string name, string side)
    {
        var figure = new SceneObject(name).Add<Figure>();
        var player = figure.Object.Add<ClipPlayer>();
        figure.Model = Loop.Assets.Load<Model>(name)!;
        var shot = player.Play("skill0", StopMode.All)!;
        // The arm is judged at the moment of the throw. First throws an exception if the clip has
        // no such event.
        shot.Time = shot.Clip.Events.First(moment => moment.Name == "ThrowEvent").Time;
        var arm = figure.At($"hand{side}") - figure.At($"arm{side}");
        // The angle is 0 if the arm points along Z; its height is ignored. An arm with X 0.2 and Z
        // 1 is off by 11 degrees and passes, one with X 0.3 by 17 degrees and fails.
        Assert.That(MathF.Abs(MathF.Atan2(arm.X, arm.Z)) * (180 / MathF.PI), Is.LessThan(15));
    }

    [Test]
    public void Colossal_stays_as_it_is_drawn_when_its_turn_ends()
    {
        var figure = new SceneObject("colossus").Add<Figure>();
        var player = figure.Object.Add<ClipPlayer>();
        figure.Model = Loop.Assets.Load<Model>("colossus")!;
        // The clip is halted at its very end, so that the next frame shows the finished turn.
        var turn = player.Play("right_180")!;
        (turn.Speed, turn.Time) = (0, turn.Length);
        Frame();
        var hand = figure.At("handR");
        // The turn was part of the clip until now. The idle clip doesn't contain it, so the figure
        // itself must be turned by the same angle, or the hand would jump to the other side.
        figure.TakeOverTurn(Angles.Yaw(180));
        player.Play("idle", StopMode.All);
        Frame();
        Assert.That(Vector3.Distance(hand, figure.At("handR")), Is.LessThan(1));
        // Makes sure that the check above means something: a hand close to the origin of the
        // figure would hardly move even if the turn got lost.
        Assert.That(Vector3.Distance(figure.Transform.Position, hand), Is.GreaterThan(1));
    }

    [Test]
    public void Figure_passes_softly_from_one_clip_to_the_next()
    {
        var figure = new SceneObject("joan").Add<Figure>();
        var player = figure.Object.Add<ClipPlayer>();
        figure.Model = Loop.Assets.Load<Model>("joan")!;
        player.Play("idle");
        Frame();
        List<Vector3> places = [figure.At("handR")];
        // The clip is held at its middle, so that the hand moves only because one pose passes into
        // the other.
        var next = player.Play("down")!;
        (next.Speed, next.Time) = (0, next.Length / 2);
        for (int i = 0; i < 8; i++)
        {
            Frame();
            places.Add(figure.At("handR"));
        }
        float way = Vector3.Distance(places[0], places[^1]);
        // Limits the largest step of the hand to a share of the whole way. Eight even steps would
        // be 12.5 % each, whereas a sudden change would cover 100 % in one frame.
        Assert.That(places.Zip(places.Skip(1), Vector3.Distance).Max(), Is.InRange(0.1f * way, 0.5f * way));
    }

    // Metres a second, divided by the speed of the clip: in a fight and on the march, or those of one monster.
    [TestCase("joan", 3.3f, 4.3f)]
    [TestCase("redhood", 3.3f, 4.3f)]
    [TestCase("xiangyu", 3.3f, 4.3f)]
    [TestCase("ladyspindle", 3.3f, 4.3f)]
    [TestCase("hrym", 2.7f, 3.3f)]
    [TestCase("humbaba", 1.9f, 2.4f)]
    [TestCase("jabberwock", 4.9f, 6)]
    [TestCase("henhut", 4.8f, 5.9f)]
    public void Feet_of_runners_move_as_fast_as_the_ground(string name, float slowest, float fastest)
    {
        const int Moments = 112;
        var figure = new SceneObject(name).Add<Figure>();
        var run = figure.Object.Add<ClipPlayer>();
        figure.Model = Loop.Assets.Load<Model>(name)!;
        var clip = run.Play("move", StopMode.All)!;
        var places = new Vector3[Moments + 1];
        for (int i = 0; i < places.Length; i++)
        {
            // The last place is that of moment 0 again, so that the step from the end of the clip
            // to its start is measured as well.
            clip.Time = clip.Length * (i % Moments) / Moments;
            places[i] = figure.At("footL");
        }
        // The foot counts as standing up to 4 % of the figure's size above its lowest place.
        float ground = places.Min(place => place.Y) + 0.04f * figure.Size;
        // The figure runs on the spot, so a standing foot moves backwards, towards smaller Z, as
        // fast as the ground should. If the clip lasts 0.56 s, a step takes 0.005 s; from Z 0.300
        // to 0.282 this gives 3.6 metres a second. Without any such step, Average would throw an
        // exception.
        float[] steps = [.. from i in Enumerable.Range(0, Moments)
                            where places[i].Y < ground && places[i + 1].Y < ground
                            select (places[i].Z - places[i + 1].Z) / (clip.Length / Moments)];
        Assert.That(steps.Average(), Is.InRange(slowest, fastest));
    }

    /// <summary>Returns the number of corners, their range, and the averages of their places and colours.</summary>
    static string Describe(string name, LazyMesh mesh)
    {
        // The extremes start reversed, so that the first corner replaces both.
        Vector3 low = new(float.MaxValue), high = new(float.MinValue), place = default, color = default;
        foreach (var corner in mesh.Vertices)
        {
            low = Vector3.Min(low, corner.Pos);
            high = Vector3.Max(high, corner.Pos);
            place += corner.Pos;
            // Takes the colour apart from the lowest byte on: 0xFF8040 becomes (64, 128, 255). The
            // highest byte is left out.
            color += new Vector3(corner.Color & 255, corner.Color >> 8 & 255, corner.Color >> 16 & 255);
        }
        int count = mesh.Vertices.Length;
        return Line(
            $"{name}: {count} corners | {low:0.00} to {high:0.00} | middle {place / count:0.00} | colour {color / count:0.0}");
    }

    /// <summary>
    /// Takes the text before it is formatted. As a plain string it would already have the decimal
    /// sign of the current culture, and the recorded lines would differ between machines.
    /// </summary>
    static string Line(FormattableString text) => text.ToString(CultureInfo.InvariantCulture);
}
