using System.Globalization;

namespace Fablemarch.Game.Tests;

/// <summary>
/// Compares all figures, places and movements with recorded summaries, so that a change shows which of them it affects. After an intended change, record them
/// again:
/// <code>GOLDEN=new dotnet test tests/Game --filter ModelTests</code>
/// </summary>
public sealed class ModelTests : GameBed
{
    [Test]
    public void Figures_look_as_recorded() =>
        RecordedLines.Compare("figures.txt", [.. NamesIn("figures").Select(name => $"{name}: {Describe(Loop.Assets.Load<Model>(name)!)}")]);

    [Test]
    public void Places_look_as_recorded()
    {
        int[] sections = [2, 5]; // A mesh includes the neighbours of its section. A place with fewer sections gives the last one.
        RecordedLines.Compare("places.txt", [.. from name in NamesIn("stages")
                                                from look in sections.Select(section => Describe(Loop.Assets.Load<Stage>($"{name}:{section}")!)).Distinct()
                                                select $"{name}: {look}"]);
    }

    [Test]
    public void Figures_move_as_recorded()
    {
        float[] moments = [0.2f, 0.5f, 0.8f]; // As shares of the clip's length.
        var seen = new List<string>();
        var known = new HashSet<Clip>(ReferenceEqualityComparer.Instance); // Many figures share their clips.
        foreach (string name in NamesIn("figures"))
        {
            var figure = new SceneObject(name).Add<Figure>();
            var player = figure.Object.Add<ClipPlayer>();
            var model = figure.Model = Loop.Assets.Load<Model>(name)!;
            foreach (string clip in model.ClipNames.Where(clip => known.Add(model.Clip(clip)!)))
            {
                var state = player.Play(clip, StopMode.All)!;
                seen.Add($"{name} {clip}: {string.Join(RecordedLines.Separator, moments.Select(moment => PoseAt(moment * state.Length)))}");

                string PoseAt(float time)
                {
                    state.Time = time;
                    var sum = Vector3.Zero;
                    foreach (var bone in figure.Bones) sum += Vector3.Transform(Vector3.One, bone);
                    return Line($"{sum:0.0}");
                }
            }
            figure.Object.DestroyNow();
        }
        RecordedLines.Compare("movements.txt", seen);
    }

    static IEnumerable<string> NamesIn(string folder) =>
        new FolderFiles(FolderFiles.Find("content")).In(folder).Where(file => file.EndsWith(".json", StringComparison.Ordinal))
            .Select(Path.GetFileNameWithoutExtension).Order(StringComparer.Ordinal)!;

    /// <summary>Returns the number of corners, their range, and the averages of their places and colours.</summary>
    static string Describe(LazyMesh mesh)
    {
        Vector3 low = new(float.MaxValue), high = new(float.MinValue), place = default, color = default;
        foreach (var corner in mesh.Vertices)
        {
            (low, high, place) = (Vector3.Min(low, corner.Pos), Vector3.Max(high, corner.Pos), place + corner.Pos);
            color += new Vector3(corner.Color & 255, corner.Color >> 8 & 255, corner.Color >> 16 & 255);
        }
        int count = mesh.Vertices.Length;
        return Line($"{count} corners | {low:0.00} to {high:0.00} | middle {place / count:0.00} | colour {color / count:0.0}");
    }

    static string Line(FormattableString text) => text.ToString(CultureInfo.InvariantCulture);
}
