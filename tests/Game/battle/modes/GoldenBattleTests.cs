using System.Runtime.CompilerServices;

namespace Fablemarch.Game.Tests;

/// <summary>
/// Compares battles with recorded ones, command by command. After an intended change of the battle rules, record them again:
/// <code>GOLDEN=new dotnet test tests/Game --filter GoldenBattle</code>
/// </summary>
public sealed class GoldenBattleTests : GameBed
{
    /// <summary>Checksums of the tables are left out, so that a changed price doesn't count as a different battle.</summary>
    static readonly string sums = $",{(int)Command.Type.commandCRC}&";

    [TestCase("1-1", "7,2,53,58,42")]
    [TestCase("6-1", "13,23")]
    [TestCase("3-c1", "60")]
    public void Recorded_battle_stays_the_same_also_after_a_restart_and_with_a_visible_picture(string stage, string lineup)
    {
        string file = Path.Combine(Folder(), $"{stage}.txt");
        string[] fought = Fight(() => { });
        if (Environment.GetEnvironmentVariable("GOLDEN") == "new") File.WriteAllLines(file, fought);
        Compare(File.ReadAllLines(file), fought);

        GameEnd.DestorySingletonAndGameStart(isLogout: false);
        Seconds(0.1f);
        var player = new NullRenderer(Loop);
        Compare(fought, Fight(Disturb));

        // Changes only what is drawn. This must not affect the battle.
        void Disturb()
        {
            player.Look();
            foreach (var figure in Loop.View.Figures) (figure.Size, figure.PoseOffset) = (3, new() { Shift = new(4, 1, 0), Bend = 60, Late = 0.3f });
        }

        string[] Fight(Action eachFrame)
        {
            var battle = WorldBattleTests.Open(Loop, stage, "7", $"lineup={lineup}");
            for (double end = Loop.Clock.Now + battle.Longest!.Value; battle.Result == null && Loop.Clock.Now < end; eachFrame()) Loop.Advance(FrameTime);
            return [.. battle.Result!.Log.Split(':').Where(command => !command.Contains(sums, StringComparison.Ordinal))];
        }
    }

    /// <summary>Reports only the first difference, because all others follow from it.</summary>
    static void Compare(string[] expected, string[] fought)
    {
        int same = expected.Zip(fought).TakeWhile(pair => pair.First == pair.Second).Count();
        Assert.That(fought.ElementAtOrDefault(same), Is.EqualTo(expected.ElementAtOrDefault(same)),
            $"command {same + 1} of {expected.Length} differs. If the change is intended, run GOLDEN=new dotnet test tests/Game --filter GoldenBattle");
    }

    static string Folder([CallerFilePath] string here = "") => Path.Combine(Path.GetDirectoryName(here)!, "golden");
}
