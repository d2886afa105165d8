/*
 * Checks the statistics that the server gathers from battles, and the payment of hero missions.
 * Totals start from the bots' battles, so tests of a player's own battles compare values before
 * and after, or use a lineup of their own. Battles get in either through the start and end
 * requests of a stage or straight into the store's LineupStatistics, and the results are read back
 * through the player's requests. Missions are set up by changing the account directly.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>Statistics about the heroes of all players, and the hero missions.</summary>
public sealed class HeroRecordTests : ServerBed
{
    [Test]
    public void Hero_record_counts_heroes_of_all_lineups_and_is_the_same_for_everyone()
    {
        var reply = Player.Ask("Game/HeroRecord");
        long[] Of(string field) => [.. reply[field]!.AsArray().Select(count => (long)count!)];
        Assert.That(Of("id"), Is.EquivalentTo(Content.Heroes.Keys));
        // A hero has fought in "w" exactly when some bot has it in its lineup, so both a missing
        // and a surplus count fail here.
        var marching = Content.Bots.All.SelectMany(bot => bot.lineup).ToHashSet();
        Assert.That(Of("id").Zip(Of("w")),
            Has.All.Matches<(long Hero, long Fought)>(one => one.Fought > 0 == marching.Contains((int)one.Hero)));
        Assert.That(Of("p"), Has.All.Zero, "the competition has no results yet");
        double all = Of("w").Sum() + Of("l").Sum() + Of("d").Sum() + Of("s").Sum() + Of("q").Sum();
        Assert.That(((string[])["w", "l", "d", "s", "q"]).Select(mode => Of(mode).Sum() / all),
            Is.EqualTo(new[] { 0.6, 0.2, 0.08, 0.08, 0.04 }).Within(0.01));
        // Share of victories in a mode, summed over all heroes: the "_w" field holds the victories
        // among the battles of the field without it.
        double Won(string mode) => (double)Of(mode + "_w").Sum() / Of(mode).Sum();
        // The League comes first and is compared with itself, hence the 0. The others are
        // differences, so "w" at 0.35 means about 0.85 once the League is at 0.5.
        Assert.That(((string[])["l", "w", "d", "s", "q"]).Select(mode => Won(mode) - Won("l")),
            Is.EqualTo(new[] { 0, 0.35, 0.08, 0.16, 0.12 }).Within(0.03),
            "how much easier the other modes are than the League");
        Assert.That(Won("l"), Is.EqualTo(0.5).Within(0.05));
        foreach (string mode in (string[])["w", "l", "d", "s", "q"])
            Assert.That(Of(mode).Zip(Of(mode + "_w"), (fought, won) => won <= fought), Has.All.True, mode);
        Assert.That(JsonNode.DeepEquals(Player.Ask("Game/HeroRecord"), reply));
    }

    /// <summary>The battles of players are added to those of the bots.</summary>
    [Test]
    public void Own_battles_count_in_the_hero_statistics()
    {
        int[] lineup = [.. ReadAccount().GetLineup(LineupKind.World).Select(hero => hero.id)];
        // Bots may have marched with this hero already, so only the increase is compared.
        long before = Marches(lineup[0]);
        for (int i = 0; i < LineupStatistics.Fewest; i++)
        {
            Player.AskEncrypted("Game/StageStart", new { stage_id = 1 });
            // The battles are lost on purpose: the count must rise by defeats too. The length
            // differs each time, 20, 21, 22 seconds and so on, so the battles aren't told alike.
            Player.EndBattle("Game/StageEnd",
                WorldBattleTests.Told(Content, ReadAccount().GetLineup(LineupKind.World), isWon: false,
                    seconds: 20 + i));
        }
        Assert.That(Marches(lineup[0]) - before, Is.EqualTo(LineupStatistics.Fewest));
        Assert.That(new[] { (1, 1, 0), (1, 1, 1), (1, 2, 0), (2, 0, 0), (3, 1, 10) }
                .Select(place => Lineups(place.Item1, place.Item2, place.Item3).Contains(StoredReview.KeyOf(lineup))),
            Is.EqualTo((bool[])[true, false, false, false, false]), "only at the place of the battles");

        IEnumerable<string> Lineups(int kind, int v1, int v2) =>
            Player.Ask("Game/AnalyticsHeroLineUpRankList", ("kind", kind), ("v1", v1), ("v2", v2),
                ("sort", 1))["list"]!.AsArray().Select(row => (string)row!["line_up"]!);
    }

    [Test]
    public void Lineup_of_players_is_recommended_after_ten_victories_in_the_same_mode()
    {
        string lineup = StoredReview.KeyOf(Content.Heroes.Keys.Order().Take(5));
        var today = DateOnly.FromDateTime(Time.GetUtcNow().UtcDateTime);
        using var store = new AccountStore(Path);
        // Asks after each victory, so the ninth must still give another answer and the tenth this
        // lineup. Kind 1 must stay without it, as the victories belong to the League.
        for (int won = 1; won <= 10; won++)
        {
            store.LineupStatistics.Add(today, new(BotBattleStatistics.Mode.League, 1, 0, lineup, ""), isWon: true);
            Assert.That((Recommended(kind: 2) == lineup, Recommended(kind: 1) == lineup),
                Is.EqualTo((won == 10, false)));
        }

        string? Recommended(int kind) =>
            (string?)Player.Ask("Game/AnalyticsPopularHeroLineUp", ("hero_id", lineup.Split(',')[0]),
                ("kind", kind))["line_up"];
    }

    [Test]
    public void Chain_attack_with_the_most_victories_in_a_month_is_shown()
    {
        string lineup = StoredReview.KeyOf(Content.Heroes.Keys.Order().Take(5));
        var today = DateOnly.FromDateTime(Time.GetUtcNow().UtcDateTime);
        // "2,3" wins with 5 + 5 = 10 victories over two days, though "1,2" has the best single day
        // with 6 and is the most recent. Victories must therefore be summed across days before
        // chains are compared.
        using (var store = new AccountStore(Path))
            foreach (var (daysAgo, chain, victories) in new[] { (1, "1,2", 6), (2, "2,3", 5), (3, "2,3", 5) })
                for (int i = 0; i < victories; i++)
                    store.LineupStatistics.Add(today.AddDays(-daysAgo),
                        new(BotBattleStatistics.Mode.League, 1, 0, lineup, chain), isWon: true);
        var list = Player.Ask("Game/AnalyticsHeroLineUpRankList", ("kind", 2), ("v1", 1), ("v2", 0), ("sort", 1));
        var row = list["list"]!.AsArray().Single(row => (string)row!["line_up"]! == lineup);
        Assert.That((string?)row!["chain_attack"], Is.EqualTo("2,3"));
    }

    long Marches(int hero)
    {
        var reply = Player.Ask("Game/HeroRecord");
        // The fields are parallel arrays: the position of the hero in "id" is also its position in
        // "w". A hero absent from "id" gives -1 and the test throws.
        return (long)reply["w"]![reply["id"]!.AsArray().Select(id => (int)id!).ToList().IndexOf(hero)]!;
    }

    [Test]
    public void Hero_missions_are_paid_once_and_in_order()
    {
        // Gives the reply's code: here "0" when paid, "1" when out of turn or already paid, "14"
        // when the heroes don't meet the condition.
        string Ask(int id) => Player.Error("Game/DazoMissionReward", ("id", id));
        Change(account => account.Heroes.ForEach(hero => hero.m1 = 2));
        // Leaves only the first four heroes with a 2 in m1, one short of the five needed.
        Change(account => account.Heroes.Skip(4).ToList().ForEach(hero => hero.m1 = 0));
        Assert.That(Ask(1), Is.EqualTo("14"), "the mission needs five heroes");
        // The fifth hero gets its 2 in m4 instead of m1, so the place of the mod must not matter.
        Change(account => account.Heroes[4].m4 = 2);
        int gold = ReadAccount().Gold;
        // The calls run from left to right and depend on each other: 2 is refused until 1 is paid,
        // a repeated 1 is refused, and then 2 succeeds.
        Assert.That((Ask(2), Ask(1), Ask(1), Ask(2), Ask(3)), Is.EqualTo(("1", "0", "1", "0", "14")),
            "a mod of higher rank counts for both missions");
        // The gold is the sum of both payments, so a refused request that still paid would show.
        Assert.That((ReadAccount().Gold - gold, ReadAccount().MissionsPaid), Is.EqualTo((10_500, 2)));
    }
}
