namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Describes each screen by its differences to the most similar one that was shown before. So a second visit takes few
/// lines in a recording, and a text that is shown often appears once.
/// </summary>
sealed class ScreenHistory
{
    const string Nothing = "nothing";

    /// <summary>The screens so far, each with the step that led to it and the lines that describe it.</summary>
    readonly List<(string Step, HashSet<string> Lines)> screens = [];

    public void Clear() => screens.Clear();

    /// <summary>Describes what is on the screen after a step.</summary>
    public IEnumerable<string> Describe(string step, ScreenReader screen)
    {
        HashSet<string> now = [.. screen.Describe(), .. screen.DescribeArrangement()];
        var (like, before) = screens.AsEnumerable().Reverse().Append((Nothing, []))
            .MinBy(one => Distance(one.Lines, now));
        int same = screens.Count(one => one.Step.Split(" (")[0] == step);
        if (screens.Count > 0 && !ReferenceEquals(before, screens[^1].Lines)) yield return $"as after {like}";
        string[] paths = [.. now.Select(PathOf)];
        foreach (string path in before.Select(PathOf).Except(paths).Select(path => TopOfGone(path, paths)).Distinct())
            yield return $"- {path}";
        foreach (var panel in now.Except(before).GroupBy(ParentOf))
            yield return $"+ {panel.Key}: {string.Join("; ", panel.Select(shown => shown[(panel.Key.Length + 1)..]))}";
        screens.Add((same == 0 ? step : $"{step} ({same + 1})", now));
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
}
