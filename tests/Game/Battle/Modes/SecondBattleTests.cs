using System.Reflection;
using System.Text;
using static Fablemarch.Game.RecordManager.EventRecordKind;

namespace Fablemarch.Game.Tests;

/// <summary>
/// Plays a battle in each mode until its time is over, and then all of them again, without a restart of the game.
/// </summary>
public sealed class SecondBattleTests : GameBed
{
    /// <summary>Seconds from the loading screen to the end of a battle's time, and after it.</summary>
    const float Length = 90, End = 5;

    static readonly FieldInfo visualState =
        typeof(VisualDice).GetField("state", BindingFlags.Instance | BindingFlags.NonPublic)!;

    static readonly string checksums = $",{(int)Command.Type.commandCRC}&";

    /// <summary>First command of each battle. Before it, the battle that is left may still send some.</summary>
    static readonly string lineup = $"0,0,heromanager,{(int)Command.Type.commandBlueInfo}&";

    static readonly (AutoBattleExhibit Mode, string Options)[] battles =
    [
        (new DefenceExhibit(), "round=9"), (new ConquestExhibit(), "class=E place=1"),
        (new ConquestExhibit(), "class=D place=3"),
        (new ConquestExhibit(), "class=D place=4"), (new SummonExhibit(), "unit=9430"),
        (new BattleExhibit(), "stage=1-1"),
        (new BattleExhibit(), "stage=6-1"), (new LeagueExhibit(), "hero=10"),
        (new LeagueExhibit(), "mode=friendly hero=10"),
        (new LeagueExhibit(), "mode=tombstone hero=10"),
    ];

    /// <summary>Values that the player's last choice in each mode sets, or that belong to one frame.</summary>
    static readonly string[] unequal =
        [
            "GameMaster.SelectedBattle", "GameMaster.IsTombstone", "CameraManager.released",
            "BattleLabelLayout.keptFreeAt", "BattleLabelLayout.colossalBodies",
        ];

    [Test]
    public void Second_battle_of_each_mode_goes_like_the_first_and_leaves_nothing_behind()
    {
        (string[] Commands, Dictionary<string, string> State)[] first = [.. battles.Select(Play)];
        var reachable = Reachable();
        var handlers = EventHandlers.Count(BattleMemoryTests.Components(Loop));
        var objects = BattleMemoryTests.Objects(Loop);
        var left = new List<string>();
        foreach (var (i, battle) in battles.Index())
        {
            var (commands, state) = Play(battle);
            string name = $"{battle.Mode.Name} {battle.Options}";
            int same = first[i].Commands.Zip(commands).TakeWhile(pair => pair.First == pair.Second).Count();
            Assert.That(commands.ElementAtOrDefault(same), Is.EqualTo(first[i].Commands.ElementAtOrDefault(same)),
                $"{name}: command {same + 1} of {commands.Length} differs in the second battle");
            left.AddRange(ComponentState.Differences(first[i].State, state).Select(line => $"{name}: {line}"));
            // This class is created by the first conquest, so its values differ after that.
            if (i == 0) left.RemoveAll(line => line.Contains(nameof(ConquestGameManager), StringComparison.Ordinal));
        }
        Assert.That(string.Join('\n', left.Where(line => !unequal.Any(line.Contains))), Is.Empty,
            "the first battle ended with other values than the second");
        Assert.That(EventHandlers.FindGrowth(handlers, EventHandlers.Count(BattleMemoryTests.Components(Loop))),
            Is.Empty, "handlers");
        Assert.That(EventHandlers.FindGrowth(reachable, Reachable()), Is.Empty, "reachable objects");
        Assert.That(EventHandlers.FindGrowth(objects, BattleMemoryTests.Objects(Loop)), Is.Empty, "components");
    }

    Dictionary<string, int> Reachable() =>
        ObjectCounter.CountObjects(Loop).Select(line => line.Split(": "))
            .ToDictionary(line => line[0], line => int.Parse(line[1]));

    /// <summary>
    /// Opens a battle, which leaves the one before, and returns its commands and the values at its end.
    /// </summary>
    (string[] Commands, Dictionary<string, string> State) Play((AutoBattleExhibit Mode, string Options) battle)
    {
        var log = new StringBuilder();
        var settings = new Settings();
        foreach (string option in battle.Options.Split(' ')) settings.Add(option);
        visualState.SetValue(Loop.VisualDice, 1UL); // These numbers choose who speaks.
        foreach (var story in (RecordManager.EventRecordKind[])[DEFENCE_ROUND_START, DEFENCE_BUFF_SELECT])
            RecordManager.Instance.PlayEvent(story, 0); // Marks these stories as new, so that both battles play them.
        battle.Mode.Open(Loop, settings);
        Command.Sent += Record;
        for (float passed = 0; passed < Length; passed += FrameTime) Loop.Advance(FrameTime);
        BattleContext.Clock.SetTimeLimit(0);
        BattleContext.Clock.SetRoundTimeLimit(0);
        for (float passed = 0; passed < End; passed += FrameTime) Loop.Advance(FrameTime);
        Command.Sent -= Record;
        while (Loop.Scenes.Persistent.Find("Watch") is { } observer) observer.DestroyNow();
        return ([.. $"{log}".Split(':').SkipWhile(command => !command.StartsWith(lineup, StringComparison.Ordinal))
            .Where(command => !command.Contains(checksums, StringComparison.Ordinal))],
            ComponentState.Read(BattleMemoryTests.Components(Loop)));

        void Record(SceneObject unit, Command.Type type, CommandParameters parameters)
        {
            // While the battle was loaded, the previous one used random numbers, too.
            if (type == Command.Type.commandBlueInfo) visualState.SetValue(Loop.VisualDice, 1UL);
            HelperCommand.AppendLog(log, Command.KIND.GAME_PLAY, unit, type, parameters);
        }
    }
}
