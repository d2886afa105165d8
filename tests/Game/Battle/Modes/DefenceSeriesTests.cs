/*
 * Plays defences over long stretches of game time and checks how a run moves from round to round,
 * by itself or by the player's choice, and how it ends. The tests enter an offline player, set the
 * start round and load the scene, in this order. Where Report is replaced, it decides when a round
 * is confirmed: at once, or when the test calls the stored answer. Seconds and Frame drive the
 * game, and the state is read from the Run and BattleContext singletons.
 */
namespace Fablemarch.Game.Tests;

/// <summary>A defence from the first to the last round.</summary>
public sealed class DefenceSeriesTests : GameBed
{
    /// <summary>Longest duration in seconds of game time.</summary>
    const int Longest = 6000;

    /// <summary>Additional units on the last field compared with the second.</summary>
    const int MoreGuests = 6;

    static DefenceManager Run => DefenceManager.Instance;

    [Test]
    public void All_defence_rounds_can_be_won_and_no_enemy_is_left_behind()
    {
        OfflinePlayer.Enter([7, 2, 53, 58, 42], 500);
        var held = new List<int>();
        var master = GameMaster.Instance;
        (master.SelectedBattle.Seed, master.Series.IsGoingOn) = ("1", true);
        // Notes at each loaded scene how many StageUnitStatus objects exist. A line such as
        // "StageUnitStatus: 42" is split at the space, and its second part is added up.
        master.SceneLoaded += _ =>
            held.Add(
                ObjectCounter.CountObjects(Loop)
                    .Where(line => line.StartsWith(nameof(StageUnitStatus) + ":", StringComparison.Ordinal))
                    .Sum(line => int.Parse(line.Split(' ')[1])));
        Run.SetStartRound(1);
        Run.Report = (_, answered, _) => answered(new());
        master.LoadScene(GameMaster.SceneType.WARISLAND_DEFENCE, View.main, null, CommandManager.Mode.RECODING);
        for (int i = 0; i < Longest && !(BattleContext.IsOpen && BattleContext.IsOver); i++) Seconds(1);
        // The hundred rounds take ten scenes, so held has one count for each field.
        Assert.That((Run.wave, Run.lastClearRound, held.Count), Is.EqualTo((280, 100, 10)));
        Assert.That(BatterySavingManager.Instance.GetResultData(), Has.Count.EqualTo(100),
            "the power-saving mode lists every round");
        // Units that stayed in memory would pile up from field to field. The last field may exceed
        // the second by 3 * 6 = 18 at most, so 40 there would allow 58 here.
        Assert.That(held[^1], Is.LessThanOrEqualTo(held[1] + 3 * MoreGuests), string.Join(' ', held));
    }

    [Test]
    public void Clock_shows_the_time_of_the_round_from_the_start()
    {
        OfflinePlayer.Enter([7, 2, 53, 58, 42], 500);
        Run.SetStartRound(1);
        GameMaster.Instance.LoadScene(GameMaster.SceneType.WARISLAND_DEFENCE, View.main, null,
            CommandManager.Mode.RECODING);
        var shown = new List<string>();
        while (!BattleContext.IsOpen || BattleContext.Clock.GetTime() < 1)
        {
            Frame();
            // Joins the digits in each frame once loading is complete, so even a wrong time that
            // flashes up for one frame gets into the list.
            if (GameMaster.Instance.isLoadingComplete && Loop.Scenes.Get<BattleTitle>() is { } title)
                shown.Add(string.Concat(title.PVETimeTexts.Select(digit => digit.Text)));
        }
        // Distinct keeps the first occurrences in their order: the clock starts at 0500 and counts
        // down, with no other value before or between.
        Assert.That(shown.Distinct(), Is.EqualTo(new[] { "0500", "0459", "0458" }));
    }

    [Test]
    public void Card_is_selected_by_itself_only_while_the_screen_is_dark()
    {
        OfflinePlayer.Enter([7, 2, 53, 58, 42], 500);
        Run.SetStartRound(1);
        Run.Report = (_, answered, _) => answered(new());
        GameMaster.Instance.LoadScene(GameMaster.SceneType.WARISLAND_DEFENCE, View.main, null,
            CommandManager.Mode.RECODING);
        while (!Ui.Reaches("Menu/Saving")) Seconds(0.2f);
        Ui.Click("Menu/Saving");
        // Nobody touches a card here, so reaching round 3 takes two choices that the game makes by
        // itself.
        for (int i = 0; i < 600 && Run.round < 3; i++) Seconds(0.2f);
        Assert.That(Run.round, Is.EqualTo(3), "the run went on in the dark");
        while (!Run.IsChoosing || !Run.isMonsterLoadingComplete) Seconds(0.2f);
        Seconds(1);
        Ui.Press(Key.Back); // Wakes the screen, as the lamp does.
        Seconds(10);
        // Ten seconds after waking the cards are still open, whereas in the dark the run had gone
        // on.
        Assert.That(Run.IsChoosing, "the player chooses, as he is awake");
    }

    [Test]
    public void Series_waits_until_the_player_has_decided_whether_to_stop_and_then_goes_on()
    {
        OfflinePlayer.Enter([7, 2, 53, 58, 42], 500);
        GameMaster.Instance.Series.IsGoingOn = true;
        Run.SetStartRound(1);
        Run.Report = (_, answered, _) => answered(new());
        GameMaster.Instance.LoadScene(GameMaster.SceneType.WARISLAND_DEFENCE, View.main, null,
            CommandManager.Mode.RECODING);
        while (!Ui.Reaches("AbortButton")) Seconds(0.2f);
        Ui.Click("AbortButton");
        Seconds(15);
        // The open question holds the run in the break after round 1. Without it, the series would
        // have moved on within these 15 seconds, as it does after the refusal below.
        Assert.That((Run.IsChoosing, Run.round), Is.EqualTo((true, 1)));
        Ui.Click("Answers/No");
        Seconds(10);
        Assert.That((Run.IsChoosing, Run.round), Is.EqualTo((false, 2)));
    }

    [Test]
    public void Defeat_in_the_first_round_counts_no_round()
    {
        OfflinePlayer.Enter([7, 2, 53, 58, 42], 1);
        Run.SetStartRound(61);
        Run.Report = (_, answered, _) => answered(new());
        GameMaster.Instance.LoadScene(GameMaster.SceneType.WARISLAND_DEFENCE, View.main, null,
            CommandManager.Mode.RECODING);
        for (int i = 0; i < Longest && Ribbon.OrNull() is not { ActiveInScene: true }; i++) Seconds(0.2f);
        // The ribbon has the plain text of a defeat and no number of rounds, although the list
        // holds one result.
        Assert.That((Ribbon!.Get<Label>()!.DisplayedText, Run.Results.Count), Is.EqualTo((Lang.MSG("DEFEAT"), 1)));
    }

    [Test]
    public void Round_still_counts_if_the_player_leaves_before_its_reply()
    {
        OfflinePlayer.Enter([7, 2, 53, 58, 42], 60);
        Run.SetStartRound(1);
        Action? answer = null;
        // Stores the answer instead of giving it, so the report stays open until the test calls
        // it. A value other than null also tells the loop below that a report was made.
        Run.Report = (_, answered, _) => answer = () => answered(new());
        GameMaster.Instance.LoadScene(GameMaster.SceneType.WARISLAND_DEFENCE, View.main, null,
            CommandManager.Mode.RECODING);
        for (int i = 0; i < Longest && answer == null; i++) Seconds(0.2f);
        foreach (string button in (string[])["Menu/Setup", "SettingPanel/EndButton", "Answers/Yes"])
        {
            Ui.Click(button);
            Seconds(1);
        }
        // The reply comes after the player has left, and the round must still be in the results.
        answer!();
        Seconds(10);
        Assert.That((BattleContext.IsOver, Run.Results.Count), Is.EqualTo((true, 1)));
    }

    /// <summary>
    /// Searched for anew at each access, since the label doesn't exist before the result screen
    /// does.
    /// </summary>
    SceneObject? Ribbon => Loop.Scenes.Find("ResultDefeat/Ribbon/Label");
}
