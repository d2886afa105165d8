using System.Runtime.CompilerServices;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// A file with the steps of a test. Below each step stand indented lines that tell its effect. After an intended
/// change, or to add a step to the file, record it again, and check in git that each difference is intended:
/// <code>GOLDEN=new dotnet test tests/Lobby --filter NAME_OF_TEST</code>
/// </summary>
sealed class Recording
{
    /// <summary>Whether the effects are written into the files instead of compared.</summary>
    static readonly bool isNew = Environment.GetEnvironmentVariable("GOLDEN") == "new";

    /// <summary>Letters of a long line that a difference shows: in all, and before the first wrong one.</summary>
    const int Longest = 300, Before = 40;

    /// <summary>Number of lines that a difference shows.</summary>
    const int MostLines = 10;

    readonly string file;
    readonly List<Step> steps = [];

    /// <param name="name">Path of the file, relative to the folder of the test.</param>
    public Recording(string name, [CallerFilePath] string test = "")
    {
        file = Find(name, test);
        foreach (var (i, line) in File.ReadAllLines(file).Index())
            if (line.StartsWith(' ')) steps[^1].Effect.Add(line);
            else if (line != "") steps.Add(new(line, [], i + 1));
    }

    /// <param name="name">Path of a file or folder, relative to the folder of the test.</param>
    public static string Find(string name, [CallerFilePath] string test = "") =>
        Path.Combine(Path.GetDirectoryName(test)!, name);

    public IReadOnlyList<string> Steps => steps.ConvertAll(step => step.Name);

    /// <summary>The recorded effect of each step.</summary>
    public IReadOnlyList<IReadOnlyList<string>> Effects => steps.ConvertAll(step => step.Effect);

    /// <summary>Compares the effects of all steps with the recorded ones, or records them.</summary>
    /// <param name="effects">The lines for each step. A step may be carried out when its lines are requested.</param>
    /// <param name="most">The test ends after this many steps with a different effect, because later differences may
    /// follow from them.</param>
    public void Check(IEnumerable<IEnumerable<string>> effects, int most)
    {
        var lines = new List<string>();
        var different = new List<string>();
        int done = 0;
        try
        {
            foreach (var effect in effects)
            {
                var step = steps[done++];
                string[] now = [.. effect.Select(line => line.ReplaceLineEndings(" "))];
                lines.AddRange([step.Name, .. now]);
                if (!isNew && !now.SequenceEqual(step.Effect)) different.Add(Describe(step, now));
                if (different.Count == most) break;
            }
        }
        catch (Exception fault) when (different.Count > 0) // The differences may be the reason.
        {
            different.Add($"\nAfter this, \"{steps[done].Name}\" has failed: {fault.Message}\n");
        }
        if (isNew) File.WriteAllLines(file, lines);
        if (different.Count > 0)
            Assert.Fail(
                $"{string.Concat(different)}\nIf this is intended, record it again and look at the differences in git:\n"
                    + $"GOLDEN=new dotnet test tests/Lobby --filter {TestContext.CurrentContext.Test.ClassName!.Split('.')[^1]}");
    }

    /// <summary>Tells which lines differ, with the place in the file.</summary>
    string Describe(Step step, string[] now)
    {
        int same = step.Effect.Zip(now).TakeWhile(pair => pair.First == pair.Second).Count();
        List<string> gone = [.. step.Effect.Except(now)], come = [.. now.Except(step.Effect)];
        // Only their order differs.
        if (gone.Count + come.Count == 0)
            (gone, come) = ([.. step.Effect.Skip(same).Take(1)], [.. now.Skip(same).Take(1)]);
        var shown = new List<string>();
        foreach (string line in gone)
        {
            string? other = come.Find(one => NameIn(one) == NameIn(line));
            shown.Add($"recorded: {Shorten(line, other)}");
            if (other == null) continue;
            shown.Add($"now:      {Shorten(other, line)}");
            come.Remove(other);
        }
        shown.AddRange(come.Select(line => $"now:      {Shorten(line, null)}"));
        string more = shown.Count > MostLines ? $"and {shown.Count - MostLines} more lines\n" : "";
        return $"\n{file}:{step.Line + 1 + same}, after \"{step.Name}\":\n{string.Join('\n', shown.Take(MostLines))}\n{more}";
    }

    /// <summary>The beginning of a line up to the first colon: what it describes.</summary>
    static string NameIn(string line) => line[..(line.IndexOf(": ", StringComparison.Ordinal) + 1)];

    /// <summary>Leaves out the part of a long line that is the same in the other one.</summary>
    static string Shorten(string line, string? other)
    {
        int from = line.Zip(other ?? "").TakeWhile(pair => pair.First == pair.Second).Count() - Before;
        string name = NameIn(line), text = from > name.Length ? $"{name} … {line[from..]}" : line;
        return (text.Length > Longest ? $"{text[..Longest]}…" : text).Trim();
    }

    /// <param name="Line">Its line in the file, from 1.</param>
    sealed record Step(string Name, List<string> Effect, int Line);
}
