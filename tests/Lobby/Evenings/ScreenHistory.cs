namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Describes each screen by its differences to an earlier one: the most similar, so that a second visit takes few lines
/// in a recording, and a text that is shown often appears once. If the recording names another one that is nearly as
/// similar, that one is used, so that the change of a screen doesn't alter the lines of other steps.
/// </summary>
sealed class ScreenHistory
{
    /// <summary>Begins the line that names the earlier screen. It is left out if that is the last one.</summary>
    const string AsAfter = "as after ";

    /// <summary>How many more differences than the most similar screen the one in the recording may have.</summary>
    const int MostMore = 20;

    static readonly Shown nothing = new("nothing", []);

    /// <summary>The screens so far, oldest first.</summary>
    readonly List<Shown> screens = [nothing];

    public void Clear()
    {
        screens.Clear();
        screens.Add(nothing);
    }

    /// <summary>Describes what is on the screen after a step.</summary>
    /// <param name="recorded">The recorded effect of the step. That of a new step is empty.</param>
    public IReadOnlyList<string> Describe(string step, ScreenReader screen, IReadOnlyList<string> recorded)
    {
        HashSet<string> now = [.. screen.Describe(), .. screen.DescribeArrangement()];
        var before = screens.AsEnumerable().Reverse().MinBy(one => Distance(one.Lines, now))!;
        if (FindRecorded(recorded) is { } known
            && Distance(known.Lines, now) <= Distance(before.Lines, now) + MostMore)
        {
            before = known;
        }
        var effect = Compare(before, now);
        int same = screens.Count(one => one.Step.Split(" (")[0] == step);
        screens.Add(new(same == 0 ? step : $"{step} ({same + 1})", now));
        return effect;
    }

    /// <summary>The screen with which a recorded effect is compared. Null if there is none.</summary>
    Shown? FindRecorded(IReadOnlyList<string> effect)
    {
        if (effect.Count == 0) return null;
        string first = effect[0].TrimStart();
        return first.StartsWith(AsAfter, StringComparison.Ordinal)
            ? screens.Find(one => one.Step == first[AsAfter.Length..])
            : screens[^1];
    }

    List<string> Compare(Shown before, HashSet<string> now)
    {
        var differences = new List<string>();
        if (before != screens[^1]) differences.Add($"{AsAfter}{before.Step}");
        string[] paths = [.. now.Select(PathOf)];
        differences.AddRange(before.Lines.Select(PathOf).Except(paths).Select(path => TopOfGone(path, paths)).Distinct()
            .Select(path => $"- {path}"));
        differences.AddRange(now.Except(before.Lines).GroupBy(ParentOf).Select(panel =>
            $"+ {panel.Key}: {string.Join("; ", panel.Select(shown => shown[(panel.Key.Length + 1)..]))}"));
        return differences;
    }

    static string PathOf(string line) => line[..line.IndexOf(": ", StringComparison.Ordinal)];

    static string ParentOf(string line) => line[..line.LastIndexOf('/', line.IndexOf(": ", StringComparison.Ordinal))];

    /// <summary>The path of the topmost object that has disappeared together with an object.</summary>
    static string TopOfGone(string path, string[] shown)
    {
        for (int end = path.IndexOf('/', StringComparison.Ordinal); end > 0; end = path.IndexOf('/', end + 1))
        {
            string top = path[..end];
            if (!Array.Exists(shown,
                one => one.StartsWith(top, StringComparison.Ordinal) && (one.Length == end || one[end] is '/' or '[')))
            {
                return top;
            }
        }
        return path;
    }

    /// <summary>Number of lines that only one of the screens has.</summary>
    static int Distance(HashSet<string> one, HashSet<string> other)
    {
        int common = other.Count(one.Contains);
        return one.Count + other.Count - 2 * common;
    }

    /// <param name="Step">The step that led to the screen, with a number if there were several such steps.</param>
    /// <param name="Lines">What describes the screen.</param>
    sealed record Shown(string Step, HashSet<string> Lines);
}
