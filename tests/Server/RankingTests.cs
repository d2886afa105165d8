/*
 * Checks how players are ordered and ranked, which match results are accepted, and what clan, chat
 * and events announce. The tests that use the server write points or progress straight into the
 * stored account with Change, send requests through Player and compare the JSON replies. Ranking
 * is also tested without requests, on random accounts in a database in memory. The tables for
 * points depend on the week or season of the simulated clock, so the clock has to be moved before
 * a table is chosen with Now.
 */
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>Places in rankings, and what is announced when somebody moves up.</summary>
public sealed class RankingTests : ServerBed
{
    /// <summary>
    /// Sent as the id of the weekly ranking by stage points. The chat's news about that contest
    /// carries the same number as its data.
    /// </summary>
    const int Stages = 3;

    DateTime Now => Time.GetUtcNow().UtcDateTime;

    /// <summary>
    /// A player without points has no rank. With equal points, the player is listed before the others.
    /// </summary>
    [TestCase(0, 0)]
    [TestCase(1, 3)]
    [TestCase(3, 4)]
    [TestCase(int.MaxValue, 1)]
    public void Place_in_a_ranking_follows_from_the_points_of_all_others(int more, int place)
    {
        // The clock is set before the scores are read, because the tables written below are chosen
        // by this moment too.
        Time.Reach(new(2026, 5, 7, 12, 0, 0));
        var others = Player.Ask("Game/WeeklyRewardInfo", ("id", Stages))["list"]!.AsArray();
        // The points are derived from the others' scores. As many as the third has give place 3.
        // One more than the fourth has gives place 4, which needs the third to be more than one
        // point ahead of the fourth. The last case takes a billion, to stand above all.
        int third = (int)others[2]!["score"]!,
            points = more switch { 0 => 0, 1 => third, 3 => (int)others[3]!["score"]! + 1, _ => 1_000_000_000 };
        // The same number goes into the table of the week and into that of the League season, so
        // that the League can be checked at the end.
        Change(account => account.Points[RankingPeriod.At(Now, isMonth: false).TableOf(WeeklyRewardKind.StagePoints)] =
            account.Points[LeagueRanking.TableOf(LeagueRanking.SeasonAt(Now))] = points);
        var ranking = Player.Ask("Game/WeeklyRewardInfo", ("id", Stages));
        Assert.That(((int)ranking["my_score"]!, (int)ranking["my_rank"]!), Is.EqualTo((points, place)));
        // Places count from 1, the list from 0. With equal points this also shows that the player
        // stands before the one he has caught up with.
        if (place > 0) Assert.That((string?)ranking["list"]![place - 1]!["nickname"], Is.EqualTo("Aladdin"));
        // These rows are the second, the player, the former third and the former fourth. A rank is
        // one more than the number of players with more points, so after two with rank 3 comes 5.
        if (more == 1)
            Assert.That(ranking["list"]!.AsArray().Skip(1).Take(4).Select(row => (int)row!["rank"]!),
                Is.EqualTo([2, 3, 3, 5]), "whoever has equal points shares the place");
        if (place == 1)
            Assert.That(
                ((int)Player.Ask("Game/LeagueMain", ("t", 1))["l_rank"]!, (string?)ranking["list"]![0]!["nickname"]),
                Is.EqualTo((1, "Aladdin")));
    }

    /// <summary>The ranking reads only the places that are needed. This compares it with a list of all.</summary>
    [Test]
    public void Ranking_of_many_players_is_in_order_after_each_change()
    {
        // The limits lie inside what the dice give below: points reach 29, so some exceed the
        // highest, and the id to be left out is drawn like others.
        const int table = 7, highest = 25, except = 3;
        using var file = BackedUpDatabaseFile.Connect(":memory:");
        var summaries = new AccountSummaries(file);
        // The fixed seed repeats the same changes in each run, so a failure can be reproduced.
        var dice = new Random(1);
        var stored = new SortedDictionary<long, int>();
        // "Own" and "Bot" have equal points on purpose: those in the first list must come before
        // stored players with 9 points, those in the second after them.
        Ranking.Place[] before = [new("Own", 9)], after = [new("Bot", 9), new("Other", 12), new("Last", 1)];
        for (int change = 0; change < 300; change++)
        {
            long id = dice.Next(1, 60);
            stored[id] = dice.Next(30);
            summaries.Update(id, JsonSerializer.Serialize(
                new { Id = id, Nickname = $"P{id}", Points = new Dictionary<int, int> { [table] = stored[id] } }));
            // Each tenth change is compared, 30 in all. The account just written is removed first,
            // so that removals are covered as well as new and overwritten entries.
            if (change % 10 > 0) continue;
            summaries.Remove(id);
            stored.Remove(id);
            // A stored player with 0 points has no place. Equal players stay in the order of their
            // ids, because the dictionary is sorted by them.
            var players = stored.Where(one => one.Value is > 0 and <= highest && one.Key != except)
                .Select(one => new Ranking.Place($"P{one.Key}", one.Value));
            // The sort is stable, so among equal points the order of joining decides: first list,
            // stored players, second list.
            Ranking.Place[] all = [.. before.Concat(players).Concat(after).OrderByDescending(place => place.Points)];
            var ranking = new Ranking(summaries, table, before, after, highest, except);
            Assert.That(ranking, Is.EqualTo(all));
            // Goes beyond the highest points, so ranks are also asked for numbers that nobody has.
            for (int points = 0; points <= 30; points++)
            {
                Assert.That(ranking.RankOf(points), Is.EqualTo(1 + all.Count(place => place.Points > points)));
                // At equal distance the one with more points comes first, because the full list is
                // already descending: for 10 points, a 12 precedes an 8.
                Assert.That(ranking.NearestTo(points),
                    Is.EqualTo(all.OrderBy(place => Math.Abs(place.Points - points))));
            }
            Assert.That(all.Select(place => ranking.PointsOf(place.Nickname)),
                Is.EqualTo(all.Select(place => place.Points)));
        }
    }

    /// <summary>
    /// All attempts use the foes of one started match. The three refused results must leave that
    /// match open, or the last, believable one could not be sent.
    /// </summary>
    [Test]
    public void Invented_result_of_a_match_is_refused_and_known_ones_leave_the_ranking()
    {
        const int best = 9998, most = 2_000_000_000;
        Change(account => account.Points[best] = most);
        var foes = Player.AskEncrypted("Game/LeagueStart", new { auto = 1, machine_id = "here" })["enemy_hero_info"]!;
        string Log(string damage) =>
            BattleLogText.WriteVictory(ReadAccount().GetLineup(LineupKind.League), foes, happens: damage);
        // Each log breaks another rule. In the second, the two amounts add up to 0, so checking
        // only the sum would let it pass. In the third, 2,880,000 is eight hours at 100 units a
        // second, while the others take 100.
        Assert.That(new[] { $"0,100,0,6&2,{most}:", $"0,100,0,6&2,{most}:0,100,1,6&2,-{most}:", "0,2880000,0,6&2,1:" }
            .Select(damage => (string?)Player.EndBattle("Game/LeagueEnd", Log(damage))["E"]), Is.All.EqualTo("1"),
            "too much, hidden by a negative amount, eight hours");
        var ranking = Player.EndBattle("Game/LeagueEnd", Log("0,100,0,6&2,5000:"))["c_s_r"]!;
        Assert.That(((int)ranking["u_s"]!, (int)ranking["u_t_s"]!),
            Is.GreaterThan((5000, 5000)).And.LessThan((100_000, 100_000)));
        ServerLog.Clear();
    }

    [Test]
    public void Clan_hears_only_of_what_a_member_has_improved()
    {
        Player.Ask("Game/ClanCreate", ("name", "OddSocks"), ("visible", "True"));
        int season = LeagueRanking.TableOf(LeagueRanking.SeasonAt(Now));
        // The win lifts the player from 9 to the 10 that the news names.
        Assert.That(News(account => account.Exp = 9), Is.EqualTo(new[] { "5 Aladdin 10" }), "the next sync level");
        // The blank at the end belongs to the text: this kind of news has no second value.
        Assert.That(News(account => account.Points[season] = 995), Is.EqualTo(new[] { "7 Aladdin " }),
            "the highest League grade");
        // The grade was already reached before this win, so there is nothing new to tell.
        Assert.That(News(account => account.Points[season] = 1200), Is.Empty);

        // Applies the change, wins one League match and returns what the clan's list has gained.
        // The change itself must cause no news, as the length is taken before it. Entries of kind
        // 11 are left out.
        string[] News(Action<Account> given)
        {
            int known = List().Length;
            Change(given);
            var foes =
                Player.AskEncrypted("Game/LeagueStart", new { auto = 1, machine_id = "here" })["enemy_hero_info"]!;
            Assert.That(
                (string?)Player.EndBattle("Game/LeagueEnd",
                    BattleLogText.WriteVictory(ReadAccount().GetLineup(LineupKind.League), foes))["E"], Is.Null);
            return [.. List().Skip(known).Where(text => !text.StartsWith("11 ", StringComparison.Ordinal))];
        }

        string[] List() =>
            [.. Player.Ask("Game/ClanHistoryList")["list"]!.AsArray()
                .Select(node => $"{node!["kind"]} {node["v1"]} {node["v2"]}")];
    }

    [Test]
    public void Event_is_reported_as_soon_as_its_reward_can_be_taken()
    {
        // Each entry sets the progress of one event so that the given amount is missing: of 100
        // points, of the third paid mission, of 600 seconds or of 10,000 spent.
        var cases = new (EVENT_KIND Kind, Action<Account, int> Given)[]
        {
            (EVENT_KIND.TRESURE_HUNT, (account, missing) => account.Today.TreasurePoints = 100 - missing),
            (EVENT_KIND.BINGO,
                (account, missing) =>
                    (account.Events.Bingo, account.Today.MissionsPaid) = (new() { Missions = 1 }, [1, 1, 1 - missing])),
            (EVENT_KIND.MONITORING_ROBOT, (account, missing) =>
            {
                account.Events.MonitoringRobot.Seconds = 600 - missing;
                account.Events.MonitoringRobot.Seen = Now;
            }),
            (EVENT_KIND.JOE_TRADE, (account, missing) => account.Events.JoeTrade.Spent = 10_000 - missing),
        };
        foreach (var (kind, given) in cases)
            foreach (int missing in (int[])[1, 0])
            {
                Change(account =>
                {
                    // Replaces all running events by this one, which covers today, so that no
                    // other can appear in the reply.
                    account.Events.Running = [new(kind, account.Today.Date.AddDays(-5), account.Today.Date.AddDays(2))];
                    given(account, missing);
                });
                Assert.That(Player.Ask("Game/TimeUpdate")["event_ripe"]!.AsArray().Select(node => (int)node!),
                    Is.EqualTo(missing == 0 ? new[] { (int)kind } : []),
                    $"{kind}, {missing} missing");
            }
    }

    [Test]
    public async Task Chat_hears_once_who_takes_the_lead_in_a_contest()
    {
        using var connection = await TestConnection.Open(Player.SignIn());
        // The player starts level with the leader, which is not yet a lead. The first win takes
        // him past, and the second finds him already in front, so only one message may come.
        int best = (int)Player.Ask("Game/WeeklyRewardInfo", ("id", Stages))["list"]![0]!["score"]!;
        Change(account =>
            account.Points[RankingPeriod.At(Now, isMonth: false).TableOf(WeeklyRewardKind.StagePoints)] = best);
        for (int page = 1; page <= 2; page++)
        {
            Player.AskEncrypted("Game/StageStart", new { stage_id = 1 });
            Player.EndBattle("Game/StageEnd",
                WorldBattleTests.Told(Content, ReadAccount().GetLineup(LineupKind.World), isWon: true, page: page));
        }
        // This message marks the end. Reading stops when it returns, so the test need not wait to
        // find out that no further news comes.
        await connection.SendMessage("NormalChat", new { msg = "Hurrah!" });
        var news = new List<string>();
        // The content is JSON inside a JSON string and is therefore parsed twice. News about
        // anyone else is skipped.
        while (JsonNode.Parse(await connection.Receive())! is var heard
            && JsonNode.Parse((string)heard["C"]!) is var said && (string?)said?["msg"] != "Hurrah!")
            if ((string?)said?["nickname"] == "Aladdin")
                news.Add(
                    $"{heard["H"]} {said["kind"]} {Encoding.UTF8.GetString(Convert.FromBase64String((string)said["data"]!))}");
        Assert.That(news, Is.EqualTo(new[] { $"SystemChat 4 {Stages}" }));
    }

    /// <summary>Each score divided by what the bot's strength promises.</summary>
    [Test]
    public void Scores_of_bots_fit_their_strength()
    {
        var bots = Content.Bots.All.ToDictionary(bot => bot.nickname);
        var usual = Content.BotPoints;
        var last = Content.Stages[15];
        // Splits the bots by whether their tier reaches any page of the challenge. Those that
        // don't must have exactly 0 points.
        var isReady = Content.Bots.All.ToLookup(bot => Content.Bots.TierOf(bot).challenge > 0);
        Assert.That(isReady[false].Select(bot => ChallengeRanking.Points(Content, bot, last.Id)), Is.All.Zero);
        Check(0.08,
            isReady[true].Select(bot => (double)ChallengeRanking.Points(Content, bot, last.Id)
                / usual.OfStage(last, last.PageAt(Content.Bots.TierOf(bot).challenge))));
        Assert.That(Scores("DefenceMain").Select(node => (int)node["d_r"]! - bots[Name(node)].defence_round),
            Is.All.Zero);
        Check(0.05,
            Scores("DefenceMain").Select(node => (double)(int)node["s"]! / usual.BestOfDefence(bots[Name(node)])));
        // What a bot should score depends on the monster, so the one in the player's records is
        // used.
        int monster = ReadAccount().Records.SummonID;
        Check(0.05,
            Scores("SummonMain")
                .Select(node => (double)(int)node["s"]! / usual.BestOfSummon(bots[Name(node)], monster)));

        // Bots begin a season with half the points that they have at its end.
        Time.Reach(LeagueRanking.BeginOf(LeagueRanking.SeasonAt(Now) + 1));
        Check(0.1, League("LeagueLastWeekRankList"));
        Check(0.1, League("LeagueRankList").Select(share => 2 * share));

        IEnumerable<JsonNode> Scores(string page) => Player.Ask($"Game/{page}")["c_s_r"]!.AsArray().OfType<JsonNode>();
        static string Name(JsonNode node) => (string)node["nickname"]!;
        // Names and points come as two parallel lists, which are joined by position. The pattern
        // always matches and only gives the reply a name.
        IEnumerable<double> League(string page) => Player.Ask($"Game/{page}") is var list
            ? list["nickname"]!.AsArray()
                .Zip(list["wp"]!.AsArray(), (name, points) => (double)(int)points! / bots[(string)name!].wp) : [];
        // Demands that scores are near the expected ones but not all alike. With a spread of 0.08
        // each share lies between 0.91 and 1.09, and the largest and smallest differ by more than
        // 0.08. An empty list fails too, because Max throws.
        static void Check(double spread, IEnumerable<double> shares)
        {
            double[] all = [.. shares];
            Assert.That(all, Is.All.EqualTo(1).Within(spread + 0.01));
            Assert.That(all.Max() - all.Min(), Is.GreaterThan(spread));
        }
    }
}
