/*
 * Checks the tables behind missions, fellowship levels, rewards, leaderboards and hero upgrades.
 * Most tests write a few rows with SetTable, call INIT of the class that reads them and then query
 * its static methods, so the order of these calls matters. A refused table shows as false from
 * INIT, with the reason in TakeFaults. The last test reads the built tables instead and checks the
 * recommendations for every hero.
 */
namespace Fablemarch.Game.Tests;

public sealed class GoalTableTests : TableBed
{
    /// <summary>
    /// Kind 0 in the second column is the trade: it needs id 1 and a count of at least 100. The row
    /// with kind 21 is bound by neither rule.
    /// </summary>
    [TestCase("1,0,100,5", true)]
    [TestCase("1,0,99,5", false)]
    [TestCase("2,0,100,5", false)]
    [TestCase("2,21,3,5", true)]
    public void Trade_must_be_the_first_mission_and_ask_for_enough(string row, bool loads)
    {
        SetTable("mission", row);
        Assert.That(MissionScript.INIT(), Is.EqualTo(loads));
        Assert.That(TakeFaults(), loads ? Is.Empty : Does.Contain("trade"));
    }

    /// <summary>
    /// A negative total counts as nothing, so -3 gives 0.
    /// </summary>
    [TestCase(new[] { 0, 12, 0, 0 }, 12)]
    [TestCase(new[] { 0, 0, 0, 0 }, 0)]
    [TestCase(new[] { 0, 0, 0, -3 }, 0)]
    public void Clan_mission_counts_one_mode(int[] totals, int count)
    {
        var mission = new ClanMissionScript(Cells.Blank)
        {
            total_world = totals[0], total_league = totals[1], total_defence = totals[2], total_summon = totals[3]
        };
        Assert.That(mission.GetClanMissionCount(), Is.EqualTo(count));
    }

    /// <summary>
    /// Experience is counted from the start over all levels. Level 1 is reached at 100 and the next
    /// needs 150 more, so 175 gives 75 of 150, or 50 percent. Level 3 is the last and shows 0.
    /// </summary>
    [TestCase(1, 175, 50)]
    [TestCase(2, 250, 0)]
    [TestCase(0, 30, 30)]
    [TestCase(3, 450, 0)]
    public void Fellowship_shows_the_progress_to_the_next_level(int level, int exp, int percent)
    {
        SetTable("fellowship", "1,100", "2,150", "3,200");
        FellowshipScript.INIT();
        Assert.That(FellowshipScript.GetExpRatio(level, exp), Is.EqualTo(percent));
    }

    [Test]
    public void Rewards_and_leaderboards_are_found_by_their_mode()
    {
        // The second column is the mode: 3 is the league and 8 the tombstone. League rewards come
        // back in table order.
        SetTable("weekly_reward", "1,3,0,0,10,1", "2,8,0,0,20,2", "3,3,0,0,30,3");
        SetTable("leaderboard", "1,sync,0,0", "2,rounds,0,0");
        Assert.That(WeeklyRewardScript.INIT() && LeaderboardScript.INIT());
        Assert.That(WeeklyRewardScript.GET_LIST(WeeklyRewardScript.CONTENT_KIND.LEAGUE).Select(reward => reward.gold),
            Is.EqualTo(new[] { 10, 30 }));
        Assert.That(
            (WeeklyRewardScript.GET_FIRST_ID(WeeklyRewardScript.CONTENT_KIND.TOMBSTONE),
                LeaderboardScript.GET("rounds")?.id), Is.EqualTo((2, 2)));

        // Names are the key for GET, so a repeated one must make the load fail.
        SetTable("leaderboard", "1,sync,0,0", "2,sync,0,0");
        Assert.That(LeaderboardScript.INIT(), Is.False);
        Assert.That(TakeFaults(), Does.Contain("sync is there twice"));
    }

    [Test]
    public void Several_hero_levels_cost_their_sum()
    {
        // The rank costs double so that each sum reveals its rows. The starting level is not paid
        // for: from 3 to 5 costs 8 + 16 = 24, and from 5 to 5 nothing. Tech from 0 to 2 costs 10 +
        // 20 = 30.
        SetTable("hero_upgrade", "1,10", "2,20", "4,30", "8,40", "16,50");
        HeroUpgradeScript.INIT();
        Assert.That(
            (HeroUpgradeScript.GOODS_FOR_RANK(3, 5), HeroUpgradeScript.GOODS_FOR_RANK(5, 5),
                HeroUpgradeScript.GOODS_FOR_TECH(0, 2)), Is.EqualTo((24, 0, 30)));
    }

    [Test]
    public void Every_hero_has_recommended_lineups_and_mods()
    {
        ScriptManager.LoadAllScripts(isForGame: true);
        foreach (var hero in StageUnitScript.GET_LIST().Where(unit => unit.kind == Unit.KIND.HERO))
        {
            // Kinds after PLUG are left out of this check. Within a lineup the five heroes must
            // differ, but the five mods below may repeat.
            foreach (var kind in Enum.GetValues<LineupManager.KIND>().Where(kind => kind <= LineupManager.KIND.PLUG))
                Assert.That(RecommendLineupScript.GET_RECOMMEND_LINEUP(hero.id, kind),
                    Has.Length.EqualTo(5).And.Unique.And.All.Matches<int>(id =>
                        StageUnitScript.GET(id)?.kind == Unit.KIND.HERO), $"{hero.template}, {kind}");
            Assert.That(RecommendModScript.GET(hero.id)!.mod,
                Has.Length.EqualTo(5).And.All.Matches<int>(id => ModScript.GET(id) != null), hero.template);
        }
        Assert.That(RecommendLineupScript.GET_RECOMMEND_LINEUP(0, LineupManager.KIND.WORLD), Is.Null);
    }
}
