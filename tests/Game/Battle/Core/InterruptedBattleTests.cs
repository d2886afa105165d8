namespace Fablemarch.Game.Tests;

/// <summary>Battles in which the player is asked again and again whether to leave.</summary>
public sealed class InterruptedBattleTests : GameBed
{
    /// <summary>Game time in seconds after which a battle must be over.</summary>
    const float Longest = 330;

    static readonly (string Name, AutoBattleExhibit Mode, string Options)[] battles =
    [
        ("league", new LeagueExhibit(), "points=0"), ("first match", new LeagueExhibit(), "first=yes"),
        ("tombstone", new LeagueExhibit(), "mode=tombstone"),
        ("conquest", new ConquestExhibit(), "place=1"), ("colossal", new SummonExhibit(), "unit=9430"),
        ("tale", new BattleExhibit(), "stage=1-1 endings=well"), ("waves", new BattleExhibit(), "stage=6-1"),
        ("bridge", new DefenceExhibit(), "round=40 hero=1 tech=1"),
    ];

    static IEnumerable<string> Names => battles.Select(static battle => battle.Name);

    [TestCaseSource(nameof(Names))]
    public void Battle_goes_on_after_a_question_in_each_frame(string name)
    {
        var (_, mode, options) = Array.Find(battles, battle => battle.Name == name);
        string[] usual = Fight(mode, options, isInterrupted: false);
        string[] interrupted = Fight(mode, options, isInterrupted: true);
        Assert.That(interrupted, Is.EqualTo(usual), "the units that have entered");
    }

    /// <summary>
    /// Fights a battle to its end. Returns the names of the units that were visible a second after its start.
    /// </summary>
    string[] Fight(AutoBattleExhibit mode, string options, bool isInterrupted)
    {
        var settings = new Settings();
        foreach (string option in options.Split(' ')) settings.Add(option);
        ITutorial.Current = new TutorialService();
        mode.Open(Loop, settings);
        Loop.View.HasWindow = true;
        double end = Loop.Clock.Now + Longest, begun = double.MaxValue;
        var units = new List<StageAIHandler>();
        Advance();
        for (; !GameMaster.Instance.isLoadingComplete || !BattleContext.IsOver; Advance())
        {
            Assert.That(Loop.Clock.Now, Is.LessThan(end), "the battle doesn't end");
            if (!GameMaster.Instance.isLoadingComplete) continue;
            if (isInterrupted) Ask();
            if (!BattleContext.Clock.IsBattleStart()) continue;
            begun = Math.Min(begun, Loop.Clock.Now);
            if (units.Count == 0 && Loop.Clock.Now > begun + 1) Loop.Scenes.Root.CollectBelow(units);
        }
        return [.. units.Select(static unit => unit.Object.Get<CommandName>()!.id)];
    }

    /// <summary>Opens the question whether to leave for a moment.</summary>
    void Ask()
    {
        Ui.Press(Key.Back);
        if (!GameEnd.IsAsked && !BattleContext.Clock.isPause) return;
        double asked = Loop.Clock.Now;
        Advance();
        Advance();
        Assert.That(Loop.Clock.Now, Is.EqualTo(asked), "the battle goes on behind the question");
        Ui.Press(Key.Back);
    }

    void Advance()
    {
        const int LoadingSteps = 30;
        Loop.Advance(FrameTime);
        // As in a window, the game loads in many frames in which no time passes.
        for (int step = 0; step < LoadingSteps && Loop.View.IsCovered; step++) Loop.Advance(0);
    }
}
