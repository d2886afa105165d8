using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

namespace Fablemarch.Game.Tests;

/// <summary>Compares what a test has seen with a text file in the folder "Recorded" beside the test.</summary>
static partial class RecordedLines
{
    /// <summary>Stands between the parts of a line.</summary>
    public const string Separator = " | ";

    /// <summary>
    /// Compares lines with a file, and reports the parts of the first line that differs. If the environment variable
    /// GOLDEN is "new", lines that differ are recorded instead.
    /// </summary>
    /// <param name="tolerance">
    /// Difference of two numbers that doesn't count. One in their last digit never counts, because not all processors
    /// round alike.
    /// </param>
    public static void Compare(string name, IReadOnlyList<string> lines, float tolerance = 0,
        [CallerFilePath] string test = "")
    {
        string file = Path.Combine(Path.GetDirectoryName(test)!, "Recorded", name);
        string[] recorded = File.Exists(file) ? File.ReadAllLines(file) : [];
        if (Environment.GetEnvironmentVariable("GOLDEN") == "new")
        {
            File.WriteAllLines(file,
                lines.Select((line, i) =>
                    i < recorded.Length && AreEqual(recorded[i], line, tolerance) ? recorded[i] : line));
            return;
        }
        int same = recorded.Zip(lines).TakeWhile(pair => AreEqual(pair.First, pair.Second, tolerance)).Count();
        if (same == recorded.Length && same == lines.Count) return;
        string[] before = PartsOf(recorded), now = PartsOf(lines);
        Assert.Fail($"{file}:{same + 1} differs.\nrecorded: {Without(before, now)}\nnow:      {Without(now, before)}\n"
            + $"If this is intended, run GOLDEN=new dotnet test tests/Game --filter {TestContext.CurrentContext.Test.ClassName!.Split('.')[^1]}");

        string[] PartsOf(IReadOnlyList<string> all) => same < all.Count ? all[same].Split(Separator) : [];
        string Without(string[] parts, string[] others) =>
            string.Join(Separator,
                parts.Where(part => !Array.Exists(others, other => AreEqual(part, other, tolerance))));
    }

    static bool AreEqual(string one, string other, float tolerance) => one == other
        || (Number().Replace(one, "") == Number().Replace(other, "")
            && Number().Matches(one).Zip(Number().Matches(other))
                .All(pair => AreNear(pair.First.Value, pair.Second.Value, tolerance)));

    static bool AreNear(string one, string other, float tolerance)
    {
        int digits = one.Contains('.') ? one.Length - one.IndexOf('.') - 1 : 0;
        return MathF.Abs(
            float.Parse(one, CultureInfo.InvariantCulture) - float.Parse(other, CultureInfo.InvariantCulture))
            < MathF.Max(tolerance, 1.1f * MathF.Pow(10, -digits));
    }

    [GeneratedRegex(@"-?\d+(\.\d+)?")]
    private static partial Regex Number();
}
