using System.Runtime.CompilerServices;

namespace Fablemarch.Game.Tests;

/// <summary>Compares what a test has seen with a text file in the folder "recorded" beside the test.</summary>
static class RecordedLines
{
    /// <summary>Stands between the parts of a line.</summary>
    public const string Separator = " | ";

    /// <summary>
    /// Compares lines with a file, and reports the parts of the first line that differs. If the environment variable GOLDEN is "new", the lines are
    /// written into the file.
    /// </summary>
    public static void Compare(string name, IReadOnlyList<string> lines, [CallerFilePath] string test = "")
    {
        string file = Path.Combine(Path.GetDirectoryName(test)!, "recorded", name);
        if (Environment.GetEnvironmentVariable("GOLDEN") == "new") File.WriteAllLines(file, lines);
        string[] recorded = File.ReadAllLines(file);
        int same = recorded.Zip(lines).TakeWhile(pair => pair.First == pair.Second).Count();
        if (same == recorded.Length && same == lines.Count) return;
        string[] before = PartsOf(recorded), now = PartsOf(lines);
        Assert.Fail($"{file}:{same + 1} differs.\nrecorded: {Join(before.Except(now))}\nnow:      {Join(now.Except(before))}\n"
            + $"If this is intended, run GOLDEN=new dotnet test tests/Game --filter {TestContext.CurrentContext.Test.ClassName!.Split('.')[^1]}");

        string[] PartsOf(IReadOnlyList<string> all) => same < all.Count ? all[same].Split(Separator) : [];
        static string Join(IEnumerable<string> parts) => string.Join(Separator, parts);
    }
}
