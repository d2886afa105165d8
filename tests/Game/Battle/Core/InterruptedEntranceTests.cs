namespace Fablemarch.Game.Tests;

public sealed class InterruptedEntranceTests : GameBed
{
    static readonly (string Name, AutoBattleExhibit Mode, string Options)[] battles =
    [
        ("league", new LeagueExhibit(), "points=0"), ("first match", new LeagueExhibit(), "first=yes"),
        ("friendly", new LeagueExhibit(), "mode=friendly"), ("tombstone", new LeagueExhibit(), "mode=tombstone"),
        ("conquest", new ConquestExhibit(), "place=1"), ("colossal", new SummonExhibit(), "unit=9430"),
        ("tale", new BattleExhibit(), "stage=1-1"), ("bridge", new DefenceExhibit(), "round=9"),
    ];

    /// <summary>
    /// The units are placed some moments before they enter. A question stops the game's clock in between, but not the
    /// loading screen, after which they enter.
    /// </summary>
    [Test]
    public void Question_before_the_entrance_hides_no_unit()
    {
        var missing = new List<string>();
        foreach (var (name, mode, options) in battles)
        {
            string[] usual = Watch(mode, options);
            foreach (int frame in (int[])[0, 2])
                missing.AddRange(usual.Except(Watch(mode, options, frame))
                    .Select(unit => $"{name}, frame {frame}: {unit}"));
        }
        Assert.That(missing, Is.Empty);
    }

    /// <summary>Returns the names of the units that are visible some seconds after the start.</summary>
    /// <param name="frame">Frame after loading in which the player presses Escape. Null for never.</param>
    string[] Watch(AutoBattleExhibit mode, string options, int? frame = null)
    {
        var settings = new Settings();
        foreach (string option in options.Split(' ')) settings.Add(option);
        ITutorial.Current = new TutorialService();
        mode.Open(Loop, settings);
        Advance(1);
        while (!GameMaster.Instance.isLoadingComplete) Advance(1);
        if (frame is { } asked)
        {
            Advance(asked);
            Ui.Press(Key.Back);
            Advance(30);
            Ui.Press(Key.Back);
        }
        while (!BattleContext.Clock.IsBattleStart()) Advance(1);
        Advance(30);
        var units = new List<StageAIHandler>();
        Loop.Scenes.Root.CollectBelow(units);
        return [.. units.Where(unit => unit.Object.ActiveInScene).Select(unit => unit.Object.Get<CommandName>()!.id)];
    }

    void Advance(int frames)
    {
        const int LoadingSteps = 30;
        for (int i = 0; i < frames; i++)
        {
            Loop.Advance(FrameTime);
            // As in a window, the game loads in many frames in which no time passes.
            for (int step = 0; step < LoadingSteps && Loop.View.IsCovered; step++) Loop.Advance(0);
        }
    }
}
