using System.Reflection;
using System.Text;

namespace Fablemarch.Game.Tests;

/// <summary>Plays the beginning of a battle in each mode, and then all of them again, without a restart of the game.</summary>
public sealed class SecondBattleTests : GameBed
{
    /// <summary>Seconds of each battle that are played, from the loading screen on.</summary>
    const float Length = 30;

    static readonly FieldInfo visualState = typeof(VisualDice).GetField("state", BindingFlags.Instance | BindingFlags.NonPublic)!;

    static readonly string checksums = $",{(int)Command.Type.commandCRC}&";

    /// <summary>First command of each battle. Before it, the battle that is left may still send some.</summary>
    static readonly string lineup = $"0,0,heromanager,{(int)Command.Type.commandBlueInfo}&";

    static readonly (AutoBattleExhibit Mode, string Options)[] battles =
    [
        (new BattleExhibit(), "stage=1-1"), (new LeagueExhibit(), "hero=10"), (new LeagueExhibit(), "mode=friendly hero=10"),
        (new LeagueExhibit(), "mode=tombstone hero=10"), (new SummonExhibit(), "unit=9430"), (new DefenceExhibit(), "round=9"),
        (new ConquestExhibit(), "class=E place=1"), (new ConquestExhibit(), "class=D place=3"), (new ConquestExhibit(), "class=D place=4"),
        (new BattleExhibit(), "stage=6-1"),
    ];

    [Test]
    public void Second_battle_of_each_mode_goes_like_the_first_and_leaves_nothing_behind()
    {
        string[][] first = [.. battles.Select(Play)];
        var reachable = Reachable();
        var (handlers, objects) = (EventHandlers.Count(BattleMemoryTests.Components(Loop)), BattleMemoryTests.Objects(Loop));
        foreach (var (battle, fought) in battles.Zip(first))
        {
            string[] again = Play(battle);
            int same = fought.Zip(again).TakeWhile(pair => pair.First == pair.Second).Count();
            Assert.That(again.ElementAtOrDefault(same), Is.EqualTo(fought.ElementAtOrDefault(same)),
                $"{battle.Mode.Name} {battle.Options}: command {same + 1} of {fought.Length} differs in the second battle");
        }
        Assert.That(EventHandlers.FindGrowth(handlers, EventHandlers.Count(BattleMemoryTests.Components(Loop))), Is.Empty, "handlers");
        Assert.That(EventHandlers.FindGrowth(reachable, Reachable()), Is.Empty, "reachable objects");
        Assert.That(EventHandlers.FindGrowth(objects, BattleMemoryTests.Objects(Loop)), Is.Empty, "components");
    }

    Dictionary<string, int> Reachable() =>
        ObjectCounter.CountObjects(Loop).Select(line => line.Split(": ")).ToDictionary(line => line[0], line => int.Parse(line[1]));

    /// <summary>Opens a battle, which leaves the one before, and returns its first commands.</summary>
    string[] Play((AutoBattleExhibit Mode, string Options) battle)
    {
        var log = new StringBuilder();
        var settings = new Settings();
        foreach (string option in battle.Options.Split(' ')) settings.Add(option);
        visualState.SetValue(Loop.VisualDice, 1UL); // A defence draws the weather and the gates of its monsters from these numbers.
        battle.Mode.Open(Loop, settings);
        Command.Sent += Record;
        for (float passed = 0; passed < Length; passed += FrameTime) Loop.Advance(FrameTime);
        Command.Sent -= Record;
        while (Loop.Scenes.Persistent.Find("Watch") is { } observer) observer.DestroyNow();
        return [.. $"{log}".Split(':').SkipWhile(command => !command.StartsWith(lineup, StringComparison.Ordinal))
            .Where(command => !command.Contains(checksums, StringComparison.Ordinal))];

        void Record(SceneObject unit, Command.Type type, CommandParameters parameters) =>
            HelperCommand.appendLog(log, Command.KIND.GAME_PLAY, unit, type, parameters);
    }
}
