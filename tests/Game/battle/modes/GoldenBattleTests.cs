using System.Runtime.CompilerServices;

namespace Fablemarch.Game.Tests;

/// <summary>
/// Battles as they were when the rules were last changed on purpose, one command a line. After such a change record them anew:
/// <code>GOLDEN=new dotnet test tests/Game --filter GoldenBattle</code>
/// </summary>
public sealed class GoldenBattleTests : GameBed
{
    /// <summary>A price or a prize that changes somewhere is no other fight.</summary>
    static readonly string sums = $",{(int)Command.Type.commandCRC}&";

    [TestCase("1-1", "7,2,53,58,42")]
    [TestCase("6-1", "13,23")]
    [TestCase("3-c1", "60")]
    public void A_battle_is_fought_as_ever_also_after_a_restart_and_before_the_eyes_of_a_player(string stage, string lineup)
    {
        string file = Path.Combine(Folder(), $"{stage}.txt");
        string[] fought = Fight(() => { });
        if (Environment.GetEnvironmentVariable("GOLDEN") == "new") File.WriteAllLines(file, fought);
        Compare(File.ReadAllLines(file), fought);

        GameEnd.DestorySingletonAndGameStart(isLogout: false);
        Seconds(0.1f);
        var player = new NullRenderer(Loop);
        Compare(fought, Fight(Disturb));

        // What is only seen decides nothing.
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

    /// <summary>The first difference tells most: everything after it follows from it.</summary>
    static void Compare(string[] expected, string[] fought)
    {
        int same = expected.Zip(fought).TakeWhile(pair => pair.First == pair.Second).Count();
        Assert.That(fought.ElementAtOrDefault(same), Is.EqualTo(expected.ElementAtOrDefault(same)),
            $"command {same + 1} of {expected.Length}. Is that meant? GOLDEN=new dotnet test tests/Game --filter GoldenBattle");
    }

    static string Folder([CallerFilePath] string here = "") => Path.Combine(Path.GetDirectoryName(here)!, "golden");
}
