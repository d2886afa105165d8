/*
 * Pins down the rules for an account outside of battle: prices, grades, upgrade costs, ranking
 * rewards, daily missions, sources of equipment, mixing and names of pack files. The rules are
 * called directly with plain values, and no test depends on another. Most cases sit on both sides
 * of a border, so a moved threshold or a changed rounding shows up at once.
 */
namespace Fablemarch.Rules.Tests;

public sealed class AccountRulesTests
{
    /// <summary>
    /// A summon costs 300 gold times the level times the number of the battle that day, and a
    /// series adds up its battles. At level 3 after 2 tries, 4 battles cost 900 * (2 + 3 + 4 + 5) =
    /// 12,600, and with 0 tries the single battle is free. The defence takes 200 * level * count
    /// whatever the tries, and fractions are dropped: 200 * 0.333 = 66.6 gives 66.
    /// </summary>
    [TestCase("Summon", 3, 0, 1, 1, 0)]
    [TestCase("Summon", 3, 1, 1, 1, 900)]
    [TestCase("Summon", 3, 2, 4, 1, 12_600)]
    [TestCase("Summon", 3, 2, 0, 1, 0)]
    [TestCase("League", 0, 1, 3, 0.9f, 1080)]
    [TestCase("Tombstone", 0, 5, 1, 0.5f, 2500)]
    [TestCase("Defence", 11, 0, 2, 1, 4400)]
    [TestCase("Defence", 11, 0, 0, 1, 0)]
    [TestCase("Defence", 1, 0, 1, 0.333f, 66)]
    public void Price_of_a_series_rises_with_each_battle_of_the_day_except_in_the_defence(string mode, int level,
        int tries, int count, float discount, int gold) =>
        Assert.That(mode switch
        {
            "Summon" => BattlePrices.Summon(level, tries, count, discount),
            "League" => BattlePrices.League(tries, count, discount),
            "Tombstone" => BattlePrices.Tombstone(tries, count, discount),
            _ => BattlePrices.Defence(level, count, discount),
        }, Is.EqualTo(gold));

    /// <summary>
    /// The first grade begins at exactly 30 points, and grade 5 is still the answer at 5000.
    /// </summary>
    [TestCase(0, 0)]
    [TestCase(29, 0)]
    [TestCase(30, 1)]
    [TestCase(299, 3)]
    [TestCase(1000, 5)]
    [TestCase(5000, 5)]
    public void League_points_give_a_grade(int points, int grade) =>
    Assert.That(LeagueGrades.OfPoints(points), Is.EqualTo(grade));

    /// <summary>
    /// Even 0 points give 1 percent, and 6000 stop at 99. A step begins at its border: 499 points
    /// still give 20, 500 give 50.
    /// </summary>
    [TestCase(0, 1)]
    [TestCase(9, 1)]
    [TestCase(10, 5)]
    [TestCase(499, 20)]
    [TestCase(500, 50)]
    [TestCase(6000, 99)]
    public void Sync_points_give_a_percentage(int points, int percent) =>
    Assert.That(SyncLevels.RateOf(points), Is.EqualTo(percent));

    /// <summary>
    /// Slot n, counted from 0, opens at tech level 10 * n, so slot 4 needs 40. A place outside 0 to
    /// 4 is closed at whatever level, and a negative one doesn't throw.
    /// </summary>
    [TestCase(0, 9, true)]
    [TestCase(1, 9, false)]
    [TestCase(1, 10, true)]
    [TestCase(4, 39, false)]
    [TestCase(4, 40, true)]
    [TestCase(5, 99, false)]
    [TestCase(-1, 99, false)]
    public void Every_ten_tech_levels_open_a_mod_slot_until_there_are_five(int place, int tech, bool isOpen) =>
        Assert.That(EquipmentRules.IsOpen(place, tech), Is.EqualTo(isOpen));

    [Test]
    public void Formation_is_stored_as_a_number_and_0_stands_for_the_first_one()
    {
        // The cells are unsorted and one of them is 0, so the round trip shows that order survives
        // and that a 0 inside a formation isn't lost.
        int[] cells = [34, 0, 17, 6, 33];
        Assert.That(FormationCode.Decode(FormationCode.Encode(cells)), Is.EqualTo(cells));
        Assert.That(string.Join(',', FormationCode.Decode(0)), Is.EqualTo(LoginLineupInfo.FirstFormation));
    }

    [Test]
    public void Upgrade_costs_the_sum_of_its_levels_and_fails_more_often_above_level_50()
    {
        var costs = new UpgradeCosts(
            new("hero_upgrade", "1,1000,1\n2,200,20\n3,30,300\n4,4,4000\n", "hero_upgrade,level,gold,chip"));
        // The level one starts from isn't paid again: from 1 to 3 the gold is 200 + 30 and the
        // chips are 20 + 300. A target at or below the start costs 0.
        Assert.That(
            (costs.GoldForRank(1, 3), costs.ChipForTech(1, 3), costs.GoldForRank(3, 3), costs.GoldForRank(3, 1)),
            Is.EqualTo((230, 320, 0, 0)));
        Assert.That(new[] { 50, 51, 56, 99, 100 }.Select(UpgradeCosts.Chance),
            Is.EqualTo(new[] { 1, 0.5, 0.2, 0.0001, 0 }));
        // Distinct keeps the order of first appearance, so each new chance must be lower than
        // those before it. The 12 values include the 1 and the 0.
        Assert.That(Enumerable.Range(1, 100).Select(UpgradeCosts.Chance).Distinct(),
            Is.Ordered.Descending.And.Exactly(12).Items);
    }

    /// <summary>
    /// A super mod costs 20 chips for each started hour and a legendary one 10. So 3601 seconds
    /// count as two hours and cost 40, while no time left, or less than none, costs nothing.
    /// </summary>
    [TestCase(Rarity.Super, 24 * 3600, 480)]
    [TestCase(Rarity.Super, 3601, 40)]
    [TestCase(Rarity.Super, 3600, 20)]
    [TestCase(Rarity.Legendary, 1, 10)]
    [TestCase(Rarity.Legendary, 0, 0)]
    [TestCase(Rarity.Legendary, -5, 0)]
    public void Decryption_is_finished_for_chips_by_started_hours(int rank, int secondsLeft, int chips) =>
        Assert.That(ModDecryption.Price(rank, secondsLeft), Is.EqualTo(chips));

    [TestCase(1, 1000)]
    [TestCase(2, 700)]
    [TestCase(3, 500)]
    [TestCase(4, 300)]
    [TestCase(11, 150)]
    [TestCase(51, 50)]
    public void Later_places_of_a_ranking_get_less_and_a_month_pays_three_times_as_much(int place, int reward)
    {
        Assert.That(
            (WeeklyRewardPayout.Of(1000, place, isMonth: false), WeeklyRewardPayout.Of(1000, place, isMonth: true)),
            Is.EqualTo((reward, 3 * reward)));
        // Each case is the first place of its group, so this fails if a border moves even where
        // the reward happens to stay the same.
        Assert.That(WeeklyRewardPayout.Places.Count(group => group.From == place), Is.EqualTo(1),
            "a group of places begins here");
    }

    [Test]
    public void Daily_mission_counts_the_battles_of_its_kind()
    {
        // Each field holds the number of its own mission kind, so a kind that read the wrong field
        // would return another number.
        var records = new RecordInfo
        {
            DailyWorld = 10, DailyWorldWin = 11, DailyLeague = 20, DailyLeagueWin = 21, DailyDefence = 30,
            DailySummon = 40, DailySummonWin = 41,
        };
        int[] kinds = [10, 11, 20, 21, 30, 40, 41];
        Assert.That(kinds.Select(kind => DailyMissions.CountOf(kind, balls: 5, records)), Is.EqualTo(kinds));
        // Trades are counted from the balls passed in, not from the records. Kind 31 isn't known
        // and gives -1: the defence has no count of wins.
        Assert.That(
            (DailyMissions.CountOf(DailyMissions.Trade, balls: 5, records),
                DailyMissions.CountOf(31, balls: 5, records)), Is.EqualTo((5, -1)));
        Assert.That(Enumerable.Range(0, 50).Where(DailyMissions.IsCounted),
            Is.EqualTo([DailyMissions.Trade, .. kinds]));
    }

    /// <summary>
    /// The fixed arguments 2, "9999" and 1 are other sources, and the last case shows that they
    /// don't count as battles. One battle source within reach is enough: a defence round up to 49
    /// or a colossal of rank B will do, but round 50 or rank A alone won't.
    /// </summary>
    [TestCase("3;4", 0, 0, "0", true)]
    [TestCase("0", 1, 0, "0", true)]
    [TestCase("0", 0, 49, "0", true)]
    [TestCase("0", 0, 50, "0", false)]
    [TestCase("0", 0, 0, "9999", true)]
    [TestCase("0", 0, 0, "9400;S;B", true)]
    [TestCase("0", 0, 0, "9400;S;A", false)]
    [TestCase("0", 0, 0, "0", false)]
    public void Equipment_is_won_in_battles_unless_only_the_hardest_give_it(string stages, int league, int defence,
        string summon, bool isInBattles) =>
        Assert.That(new DropSources(2, stages, league, defence, summon, "9999", 1).IsInBattles,
            Is.EqualTo(isInBattles));

    /// <summary>
    /// The lowest rank taken depends on the kind: a legendary item is good enough, a mod must be
    /// super.
    /// </summary>
    [TestCase(MixRules.Kind.Mod, Rarity.Legendary, false)]
    [TestCase(MixRules.Kind.Mod, Rarity.Super, true)]
    [TestCase(MixRules.Kind.Item, Rarity.Rare, false)]
    [TestCase(MixRules.Kind.Item, Rarity.Legendary, true)]
    public void Only_the_best_things_can_be_mixed(MixRules.Kind kind, int rank, bool isTaken) =>
    Assert.That(MixRules.Takes(kind, rank), Is.EqualTo(isTaken));

    [Test]
    public void Mixed_mods_become_a_super_mod_that_battles_drop()
    {
        // Mod 2 is super but comes from research alone, and mod 3 drops in battles but is merely
        // legendary, so 1 is left as the result.
        DropSources battles = new(0, "3", 0, 0, "0", "0", 0), research = new(0, "0", 0, 0, "0", "0", 1);
        Assert.That(
            MixRules.Mods(
                [new(1, Rarity.Super, 0, battles), new(2, Rarity.Super, 0, research),
                    new(3, Rarity.Legendary, 0, battles)]), Is.EqualTo([1]));
    }

    [Test]
    public void Strength_of_monsters_and_length_of_conquests_follow_from_their_rank_and_kind()
    {
        // Health never falls below 1, even when the base is far below zero.
        Assert.That((SummonRanks.Health(100, 2, 3), SummonRanks.Health(-500, 2, 3)), Is.EqualTo((220, 1)));
        Assert.That((ConquestRanks.WinsFor(3), ConquestRanks.WinsFor(4), ConquestRanks.Highest), Is.EqualTo((5, 1, 5)));
    }

    /// <summary>
    /// Each part between slashes must be non-empty and neither begin nor end with a dot, which
    /// rules out absolute paths and steps upwards. Blanks, backslashes and letters such as ä are
    /// refused too.
    /// </summary>
    [TestCase("pictures/bar-2.new_1", true)]
    [TestCase("a", true)]
    [TestCase("", false)]
    [TestCase("/etc/passwd", false)]
    [TestCase("a//b", false)]
    [TestCase("../a", false)]
    [TestCase("a/..", false)]
    [TestCase("a/b.", false)]
    [TestCase(".a", false)]
    [TestCase("a b", false)]
    [TestCase(@"a\b", false)]
    [TestCase("ä", false)]
    [TestCase("a.HASH", false)]
    public void Pack_name_can_only_lead_to_a_file_in_the_pack_folder(string name, bool isValid) =>
    Assert.That(PackNames.IsName(name), Is.EqualTo(isValid));
}
