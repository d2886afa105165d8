using System.Runtime.CompilerServices;

namespace Fablemarch.Game.Tests;

/// <summary>
/// Compares the values and results of battles with recorded ones. After an intended change of the battle rules, record
/// them again, and check in git that each difference is intended:
/// <code>GOLDEN=new dotnet test tests/Game --filter GoldenBattle</code>
/// </summary>
public sealed class GoldenBattleTests : GameBed
{
    /// <summary>
    /// Checksums of the tables are left out, so that a changed price doesn't count as a different battle.
    /// </summary>
    static readonly string sums = $",{(int)Command.Type.commandCRC}&";

    /// <summary>
    /// Opponents with higher ranks than the player's heroes, and with other skills. They have twelve numbers each.
    /// </summary>
    const string Stronger =
        "foes=36,0,0,14,24,1,0,0,0,0,0,0,28,0,0,15,22,0,2026,0,0,0,0,0,19,0,0,12,20,1,0,3,13,0,0,0,35,0,0,13,25,0,0,0,0,0,0,0,"
        + "49,0,0,11,21,1,2086,0,0,0,0,0";

    [TestCase("1-1", "7,2,53,58,42")]
    [TestCase("6-1", "13,23")]
    [TestCase("3-c1", "60")]
    public void Recorded_battle_stays_the_same_also_after_a_restart_and_with_a_visible_picture(string stage,
        string lineup)
    {
        BattleResult? result = null;
        string[] fought;
        using (var values = new BattleValues())
        {
            fought = Fight(() => { });
            Check(stage, [.. values.Lines, $"{fought.Length} commands", .. Describe(result!)]);
        }

        GameEnd.DestorySingletonAndGameStart(isLogout: false);
        Seconds(0.1f);
        var player = new NullRenderer(Loop);
        Compare(fought, Fight(Disturb));

        // Changes only what is drawn, and the random numbers for it. This must not affect the battle.
        void Disturb()
        {
            player.Render();
            Loop.VisualDice.Next();
            foreach (var figure in Loop.View.Figures)
                (figure.Size, figure.PoseOffset) = (3, new() { Shift = new(4, 1, 0), Bend = 60, Late = 0.3f });
        }

        string[] Fight(Action eachFrame)
        {
            var battle = WorldBattleTests.Open(Loop, stage, "7", $"lineup={lineup}");
            for (double end = Loop.Clock.Now + battle.Longest!.Value; battle.Result == null
                && Loop.Clock.Now < end; eachFrame())
                Loop.Advance(FrameTime);
            result = battle.Result!;
            return [.. result.Log.Split(':').Where(command => !command.Contains(sums, StringComparison.Ordinal))];
        }
    }

    [TestCase("league", "hero=10", "endings=well", Stronger)]
    [TestCase("friendly", "hero=5", "mode=friendly")]
    // These three matches contain all heroes.
    [TestCase("league-1", "hero=60", "lineup=1,2,3,4,5", "foes=7,10,11,13,16")]
    [TestCase("league-2", "hero=60", "lineup=18,19,22,23,27", "foes=28,29,34,35,36")]
    [TestCase("league-3", "hero=60", "lineup=42,46,49,51,53", "foes=54,57,58,60,62")]
    [TestCase("tombstone", "hero=10", "mode=tombstone", "things=all")]
    [TestCase("summon", "hero=12", "unit=9430", "endings=well")]
    [TestCase("summon-walker", "hero=12", "unit=9400")]
    [TestCase("summon-chaser", "hero=12", "unit=9410")]
    [TestCase("defence", "hero=30", "round=9")]
    [TestCase("conquest-monsters", "hero=20", "class=C", "place=1", "endings=well", "things=all")]
    [TestCase("conquest-waves", "hero=20", "class=D", "place=3")]
    [TestCase("conquest-colossal", "hero=15", "class=D", "place=4")]
    public void Battle_of_each_mode_ends_with_the_recorded_numbers(string name, params string[] options)
    {
        AutoBattleExhibit battle = name.Split('-')[0] switch
        {
            "summon" => new SummonExhibit(), "defence" => new DefenceExhibit(), "conquest" =>
                new ConquestExhibit(), _ => new LeagueExhibit(),
        };
        var settings = new Settings();
        foreach (string option in options) settings.Add(option);
        using var values = new BattleValues();
        battle.Open(Loop, settings);
        Assert.That(battle.Run(Loop), "the battle hasn't ended");
        var result = battle.Result!;
        Check(name,
            [.. values.Lines, .. Describe(result), $"points {BattleContext.Controller!.calculationResultPoint()}",
                Line($"reached {battle.Reached:0.####}, opened {result.Opened} of {result.Boxes} supply boxes")]);
    }

    static IEnumerable<string> Describe(BattleResult result) => result.Heroes.Select(hero =>
        Line(
            $"hero {hero.Id}: life {hero.Life:0.####}, dealt {hero.Damage}, took {hero.Suffered}, healed {hero.Healing}, used {hero.Skills} skills, ")
        + Line($"killed {hero.Kills}")).Prepend($"{result}");

    static string Line(FormattableString text) => FormattableString.Invariant(text);

    /// <summary>Compares a battle with the recorded one, or records it.</summary>
    static void Check(string name, string[] fought)
    {
        string file = Path.Combine(Folder(), $"{name}.txt");
        if (Environment.GetEnvironmentVariable("GOLDEN") == "new") File.WriteAllLines(file, fought);
        Compare(File.ReadAllLines(file), fought);
    }

    /// <summary>Reports only the first difference, because all others follow from it.</summary>
    static void Compare(string[] expected, string[] fought)
    {
        int same = expected.Zip(fought).TakeWhile(pair => pair.First == pair.Second).Count();
        Assert.That(fought.ElementAtOrDefault(same), Is.EqualTo(expected.ElementAtOrDefault(same)),
            $"line {same + 1} of {expected.Length} differs. If the change is intended, run GOLDEN=new dotnet test tests/Game --filter GoldenBattle");
    }

    static string Folder([CallerFilePath] string here = "") => Path.Combine(Path.GetDirectoryName(here)!, "Golden");
}
