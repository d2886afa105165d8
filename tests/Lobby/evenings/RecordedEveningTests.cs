using System.Runtime.CompilerServices;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// A player spends evenings in the lobby, opens nearly everything, uses it and comes back to it. The files beside this one list the steps. Below each
/// stands what the player sees after it, compared with the most similar screen before, what was sent to the server, and what changed in the player's
/// data. So a test fails if a screen keeps an old value, misses a new one, or stays open. After an intended change, or to add a step to a file, record
/// it again, and check in git that each difference is intended:
/// <code>GOLDEN=new dotnet test tests/Lobby --filter RecordedEveningTests</code>
/// </summary>
public sealed class RecordedEveningTests : EveningBed
{
    /// <summary>After this many steps with a wrong effect the test ends, because most of the later ones would differ, too.</summary>
    const int MaxWrong = 3;

    [TestCase("heroes")]
    [TestCase("battles")]
    [TestCase("people")]
    [TestCase("map")]
    public async Task Each_step_shows_and_changes_what_is_recorded(string name)
    {
        string file = Path.Combine(Folder(), $"{name}.txt");
        bool isNew = Environment.GetEnvironmentVariable("GOLDEN") == "new";
        var (played, wrong) = (new List<string>(), new List<string>());
        await BeginEvening();
        foreach (var (step, recorded) in Parse(File.ReadAllLines(file)))
        {
            string[] effect = [.. Do(step).Select(line => $"    {line}")];
            played.Add(step);
            played.AddRange(effect);
            if (isNew || effect.SequenceEqual(recorded)) continue;
            wrong.Add($"{step}\n  recorded:\n{string.Join('\n', recorded.Except(effect))}\n  now:\n{string.Join('\n', effect.Except(recorded))}\n");
            if (wrong.Count == MaxWrong) break;
        }
        if (isNew) File.WriteAllLines(file, played);
        Assert.That(wrong, Is.Empty, string.Join('\n', wrong));
    }

    /// <summary>Reads steps and the indented lines below each.</summary>
    static List<(string Step, List<string> Effect)> Parse(string[] lines)
    {
        var all = new List<(string, List<string> Effect)>();
        foreach (string line in lines)
            if (line.StartsWith(' ')) all[^1].Effect.Add(line);
            else if (line != "") all.Add((line, []));
        return all;
    }

    static string Folder([CallerFilePath] string here = "") => Path.GetDirectoryName(here)!;
}
