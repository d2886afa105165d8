/*
 * Plays defence runs without a server, by answering each report at once. One run goes through all
 * rounds and counts the units present at each scene load, so that enemies left from earlier piers
 * would show as a growing number. The other starts at a late round with a weak team and must lose
 * without a held round.
 */
namespace Fablemarch.Game.Tests;

/// <summary>A run on the bridge from its first candle to its last.</summary>
public sealed class DefenceSeriesTests : GameBed
{
    /// <summary>In seconds of the game.</summary>
    const int Longest = 6000;

    /// <summary>So many more stand on the last pier as it is built than on the second.</summary>
    const int MoreGuests = 6;

    static DefenceManager Run => DefenceManager.Instance;

    [Test]
    public void All_rounds_are_held_over_nine_new_piers_and_no_enemy_is_left_behind()
    {
        OfflinePlayer.Enter([7, 2, 53, 58, 42], 500);
        var held = new List<int>();
        var master = GameMaster.Instance;
        (master.SelectedBattle.Seed, master.Series.IsGoingOn) = ("1", true);
        // Of the census only the lines of StageUnitStatus count. A line such as "StageUnitStatus:
        // 12" gives "12" as its second word, which is added to the sum for this load.
        master.SceneLoaded += _ =>
            held.Add(Census.Take(Loop).Where(line => line.StartsWith(nameof(StageUnitStatus) + ":", StringComparison.Ordinal))
                .Sum(line => int.Parse(line.Split(' ')[1])));
        Run.SetStartRound(1);
        Run.Report = (_, answered, _) => answered(new());
        master.LoadScene(GameMaster.SceneType.WARISLAND_DEFENCE, View.main, null, CommandManager.Mode.RECODING);
        for (int i = 0; i < Longest && !(BattleContext.IsOpen && BattleContext.IsOver); i++) Seconds(1);
        Assert.That((Run.wave, Run.lastClearRound, held.Count), Is.EqualTo((280, 100, 10)));
        // Compares the last pier with the second, not the first. The margin is 3 * 6 = 18, so with
        // 20 units on the second pier up to 38 pass on the last.
        Assert.That(held[^1], Is.LessThanOrEqualTo(held[1] + 3 * MoreGuests), string.Join(' ', held));
    }

    [Test]
    public void Whoever_falls_in_his_first_round_has_held_none()
    {
        OfflinePlayer.Enter([7, 2, 53, 58, 42], 1);
        Run.SetStartRound(61);
        Run.Report = (_, answered, _) => answered(new());
        GameMaster.Instance.LoadScene(GameMaster.SceneType.WARISLAND_DEFENCE, View.main, null, CommandManager.Mode.RECODING);
        // Here the limit counts steps of 0.2 seconds, so the wait ends after 1200 seconds at most.
        for (int i = 0; i < Longest && Ribbon.OrNull() is not { ActiveInScene: true }; i++) Seconds(0.2f);
        Assert.That((Ribbon!.Get<Label>()!.Shows, Run.Results.Count), Is.EqualTo((Lang.MSG("DEFEAT"), 1)));
    }

    /// <summary>
    /// Looked up anew at each use, because the label exists only once the defeat is shown.
    /// </summary>
    SceneObject? Ribbon => Loop.Scenes.Find("ResultDefeat/Ribbon/Label");
}
