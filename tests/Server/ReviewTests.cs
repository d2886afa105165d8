/*
 * Tests reviews of heroes and lineups, their votes, and the battle statistics that are shown
 * beside them. Most tests send requests as a player and move the manual clock of ServerBed to pass
 * waiting times, events and months; Notes fetches the review list for them. Where a request can't
 * create the wanted state, rows are written straight to the database file. StartServer replaces
 * Player with one that isn't signed in, so a test that restarts the server has to sign in again
 * before it reads lists.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>Writing, reading and rating reviews of heroes.</summary>
public sealed class ReviewTests : ServerBed
{
    /// <summary>
    /// On the first day of the tests this hero has twelve reviews without any player writing one,
    /// which is enough for two pages.
    /// </summary>
    const int RedHood = 46;

    [Test]
    public async Task Review_can_be_voted_on_once_and_deleted_only_by_its_writer()
    {
        int hero = ReadAccount().Heroes[0].id;
        string Write(string words) => Player.Error("Game/AnalyticsHeroReview", ("msg", words), ("hero_id", hero));
        Assert.That(Write("Too early."), Is.EqualTo("31"));
        // The same hero now meets the conditions for a review. The value of m0 is checked again
        // below, where the review has to show it.
        Change(account =>
        {
            account.Heroes[0].r = 50;
            account.Heroes[0].t = 50;
            account.Heroes[0].m0 = 2;
        });
        // Three characters are too few and 129 are too many. The third text is accepted, and it is
        // the one that the list must show later.
        Assert.That((Write("abc"), Write(new string('x', 129)), Write("<color=red>A\n{0} note")),
            Is.EqualTo(("1", "1", "0")));
        // A second review of the same hero is refused for now. D holds JSON inside a string and is
        // therefore parsed once more; its wrtime counts seconds since 1970.
        var refused = Player.Ask("Game/AnalyticsHeroReview", ("msg", "One more"), ("hero_id", hero));
        Assert.That(((string?)refused["E"], (double)JsonNode.Parse((string)refused["D"]!)!["wrtime"]!),
            Is.EqualTo(("162", (Time.GetUtcNow() - DateTimeOffset.UnixEpoch).TotalSeconds)).Within(60));

        using var other = new Player(Server, "there");
        other.Register("Sindbad");
        // Asks the server anew on each call, so the votes are current. Sort 1 puts the newest
        // first; with sort 0, which goes by votes, a fresh review could lie beyond the first page.
        JsonNode? Found() =>
            Notes(other, hero, sort: 1)["list"]!.AsArray()
                .FirstOrDefault(note => (string)note!["nickname"]! == "Aladdin");
        // The line break has become a space, while the tag and the braces are stored as they were
        // written.
        Assert.That(((string)Found()!["msg"]!, (int)Found()!["hero_info"]!["m0"]!),
            Is.EqualTo(("<color=red>A {0} note", 2)));
        int seq = (int)Found()!["seq"]!;
        string Vote(Player who, int vote) =>
            who.Error("Game/AnalyticsHeroReviewRecommend", ("seq", seq), ("recommend", vote));
        // The repeated vote is answered with 0 but must not count again, which the next check
        // shows. A vote on one's own review and the unknown vote 3 are refused.
        Assert.That((Vote(other, 1), Vote(other, 1), Vote(Player, 1), Vote(other, 3)),
            Is.EqualTo(("0", "0", "1", "1")));
        Assert.That(((int)Found()!["like"]!, (int)Found()!["recommend"]!), Is.EqualTo((1, 1)));
        // A different vote replaces the earlier one: the like goes from 1 to 0 as the dislike
        // appears.
        Assert.That((Vote(other, 2), (int)Found()!["like"]!, (int)Found()!["unlike"]!), Is.EqualTo(("0", 0, 1)));
        Assert.That(other.Error("Game/AnalyticsHeroReviewDelete", ("seq", seq)), Is.EqualTo("4"));

        // After 1.1 days the writer may review the same hero again.
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(1.1));
        Assert.That(Write("A better one"), Is.EqualTo("0"));
        // The restart proves that reviews and votes are read from the database file and not just
        // from memory.
        await Server.DisposeAsync();
        await StartServer();
        Player.SignIn();
        var mine = Notes(Player, hero, sort: 0);
        Assert.That(((string)mine["mine"]!["msg"]!, (int)mine["mine"]!["unlike"]!,
            mine["list"]!.AsArray().Count(note => (string)note!["nickname"]! == "Aladdin")),
            Is.EqualTo(("A better one", 0, 1)), "the newest one comes first, and the other stays");
        // Deleting the newest review brings the earlier one back as "mine", with the dislike that
        // it received before the restart.
        Assert.That(Player.Error("Game/AnalyticsHeroReviewDelete", ("seq", mine["mine"]!["seq"]!)), Is.EqualTo("0"));
        Assert.That((int)Notes(Player, hero, sort: 0)["mine"]!["unlike"]!, Is.EqualTo(1),
            "the votes on the first one stay");
    }

    /// <summary>
    /// The hero stays as it is between both attempts, so only the date can make the second one
    /// succeed.
    /// </summary>
    [Test]
    public void Strategy_event_allows_reviews_of_heroes_that_are_not_fully_grown()
    {
        string? Write() =>
            Player.Error("Game/AnalyticsHeroReview", ("msg", "Stands well in front"),
                ("hero_id", ReadAccount().Heroes[0].id));
        Assert.That(Write(), Is.EqualTo("31"));
        // On this day an event begins that lets every player write reviews.
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(21));
        Assert.That(Write(), Is.EqualTo("0"));
    }

    [Test]
    public void New_reviews_appear_every_month()
    {
        var first = Notes(Player, RedHood, sort: 0)["list"]!.AsArray();
        var second = Notes(Player, RedHood, sort: 0, page: 2)["list"]!.AsArray();
        var votes = first.Concat(second).Select(note => (int)note!["like"]! - (int)note["unlike"]!).ToArray();
        // Twelve different names on both pages together show that no review is repeated on the
        // second page.
        Assert.That(
            (first.Count, second.Count,
                first.Concat(second).Select(note => (string)note!["nickname"]!).Distinct().Count()),
                Is.EqualTo((10, 2, 12)));
        // The order goes by likes minus dislikes and continues from the first page to the second.
        Assert.That(votes, Is.Ordered.Descending);
        string Newest() => (string)Notes(Player, RedHood, sort: 1)["list"]![0]!["msg"]!;
        var leads = new HashSet<string> { Newest() };
        for (int month = 0; month < 3; month++)
        {
            Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(30));
            leads.Add(Newest());
        }
        // Four readings, one at the start and one after each month, must give at least three
        // different texts, so a single month may pass without a new one.
        Assert.That(leads, Has.Count.GreaterThan(2));
    }

    [Test]
    public void Statistics_of_all_places_add_up_to_those_of_the_mode()
    {
        var today = DateOnly.FromDateTime(Time.GetUtcNow().UtcDateTime);
        // Lists for each mode the pairs of v1 and v2 that together cover it. They must neither
        // overlap nor leave a gap, or the sums below would be too large or too small. Defence, for
        // example, has the pairs 1 to 10, 11 to 20 and so on up to 91 to 100.
        var ranges = new Dictionary<BotBattleStatistics.Mode, (int, int)[]>
        {
            [BotBattleStatistics.Mode.World] = [.. from stage in Content.Stages.Keys
                from level in Enumerable.Range(0, 10) select (stage, level)],
            [BotBattleStatistics.Mode.League] = [.. Enumerable.Range(0, 6).Select(grade => (grade, 0))],
            [BotBattleStatistics.Mode.Defence] = [.. Enumerable.Range(0, 10)
                .Select(band => (band * 10 + 1, band * 10 + 10))],
            [BotBattleStatistics.Mode.Summon] = [.. from superMonster in Content.WarIsland.SuperMonsters.Keys
                from rank in Enumerable.Range(1,
                6) select (superMonster, rank)],
            [BotBattleStatistics.Mode.Conquest] = [.. Enumerable.Range(0, 6).Select(grade => (grade, 0))],
        };
        foreach (var (mode, places) in ranges)
        {
            // Every fifth bot is checked. Its counts are added up over all places, starting from
            // zero, and compared with the total that Until keeps under the number of the mode.
            foreach (var bot in Content.Bots.All.Where((_, i) => i % 5 == 0))
                Assert.That(places.Aggregate(default(BotBattleStatistics.BattleCounts), (sum, place) =>
                    sum + LineupStatistics.In(Content, bot, today, mode, place.Item1, place.Item2)),
                    Is.EqualTo(BotBattleStatistics.Until(bot, today)[(int)mode]), $"{bot.nickname}, {mode}");
            foreach (string table in (string[])["AnalyticsHeroRankList", "AnalyticsHeroLineUpRankList"])
            {
                // Modes with fewer than 20 places are asked for completely, the larger ones for
                // every seventh place. The request numbers the modes one higher than the enum
                // does.
                foreach (var (v1, v2) in places.Where((_, i) => places.Length < 20 || i % 7 == 0))
                {
                    var rows =
                        Player.Ask($"Game/{table}", ("sort", 2), ("v1", v1), ("v2", v2),
                            ("kind", (int)mode + 1))["list"]!.AsArray();
                    Assert.That(rows.Select(row => (int)row!["win_rate"]!), Is.Ordered.Descending);
                    if (rows.Count == 0 || table == "AnalyticsHeroRankList") continue;
                    Assert.That(rows.Sum(row => (int)row!["use_rate"]!), Is.InRange(40, 110),
                        "shares of all battles in percent");
                    // The rows are sorted by win rate, so a first row of at most 100 limits the
                    // others too.
                    Assert.That((int)rows[0]!["win_rate"]!, Is.InRange(30, 100));
                }
            }
        }
    }

    /// <summary>
    /// A group is named by its first round, which is (round - 1) / 10 * 10 + 1 in whole numbers: 10
    /// gives 1, 11 gives 11 and 100 gives 91.
    /// </summary>
    [TestCase(1, 1)]
    [TestCase(10, 1)]
    [TestCase(11, 11)]
    [TestCase(100, 91)]
    public void Defences_are_counted_by_groups_of_ten_rounds(int round, int first)
    {
        var bot = Content.Bots.All[0] with { defence_round = round };
        // Tries each number from 0 to 100 as the start of a group. Only the true start may have
        // battles, so a number inside the group finds nothing. The end of the group is passed as 0
        // and plays no part here.
        Assert.That(
            Enumerable.Range(0, 101)
                .Where(place =>
                    LineupStatistics.In(Content, bot, new(2026, 5, 4), BotBattleStatistics.Mode.Defence, place,
                        0).Battles > 0), Is.EqualTo([first]));
    }

    /// <summary>
    /// Pages count from 1. The whole reply is returned, because tests also need "mine" beside
    /// "list"; for a player who isn't signed in, "list" is null.
    /// </summary>
    static JsonNode Notes(Player reader, int hero, int sort, int page = 1) =>
        reader.Ask("Game/AnalyticsHeroReviewList", ("page", page), ("sort", sort), ("hero_id", hero));

    /// <summary>
    /// One bit of each entry is damaged, which makes a number too large. The writer of the second review was lost.
    /// </summary>
    [Test]
    public async Task One_damaged_review_or_chat_line_hides_no_other()
    {
        int before = Notes(Player, RedHood, sort: 0)["list"]!.AsArray().Count;
        await Server.DisposeAsync();
        long now = Time.GetUtcNow().Ticks;
        // The formation 9000000000 exceeds the largest int, 2147483647. The second row is
        // readable, but no account has the number of its writer.
        Sql(
            $"INSERT INTO note (account, about, time, text, heroes, formation, chain) VALUES (1, '{RedHood}', {now}, 'x', '[]', 9000000000, ''), (4711, '{RedHood}', {now}, 'x', '[{{\"id\":{RedHood}}}]', 0, '')");
        Sql(
            $"INSERT INTO saying VALUES ({now - 10}, 0, 'Momo', 9000000000, 'x'), ({now - 5}, 0, 'Momo', 0, 'I am here.')");
        await StartServer();
        Assert.That(Notes(Player, RedHood, sort: 0)["list"], Is.Null, "the player must sign in again");
        var login = Player.SignIn(ReadAccount().Guest);
        Assert.That(Notes(Player, RedHood, sort: 0)["list"]!.AsArray(), Has.Count.EqualTo(before));
        Assert.That(Notes(Player, RedHood, sort: 1)["list"]!.AsArray(), Is.Not.Empty);
        using var connection = await TestConnection.Open(login);
        // The intact chat line was stored after the damaged one, so it arrives only if reading
        // goes on past the damage.
        Assert.That((await connection.Receive("NormalConnect"))["n_h"]!.AsArray().Select(node => (string)node!["msg"]!),
            Does.Contain("I am here."));
    }

    [Test]
    public void Review_of_a_bot_appears_every_90_days_and_gets_its_votes_in_two_weeks()
    {
        // The review first appeared 84 days before 2026, and appears again every 90 days.
        var published = new DateTime(2026, 1, 7, 1, 37, 0, DateTimeKind.Utc);
        // After 7 of 14 days half of the 25 likes and 3 dislikes are there, 12.5 and 1.5, shown as
        // 12 and 1. At 90 days the votes start from zero with a new time. If no review were found,
        // the default time would fail even the cases without votes.
        foreach (var (days, up, down, again) in new[] { (0.0, 0, 0, 0), (7, 12, 1, 0), (14, 25, 3, 0), (89.9, 25, 3, 0),
            (90, 0, 0, 1), (97, 12, 1, 1) })
            Assert.That(
                Content.BotReviews.Find(1, published.AddDays(days)) is { } review
                    ? (review.Up, review.Down, review.Time)
                    : default, Is.EqualTo((up, down, published.AddDays(90 * again))), $"after {days} days");
    }

    [Test]
    public void Own_reviews_are_listed_by_time_or_by_votes()
    {
        using (var store = new AccountStore(Path))
            store.RunTransaction(() =>
            {
                var (me, now) = (store.ByNickname("aladdin")!.Id, Time.GetUtcNow().UtcDateTime);
                // Heroes 1, 2 and 3 are reviewed 4, 3 and 2 hours ago, so hero 3 has the newest
                // review.
                for (int hero = 1; hero <= 3; hero++)
                    store.Reviews.Write(new(0, me, now.AddHours(hero - 5), "Brave", [new() { id = hero }]));
                // A review of two heroes belongs to the lineups. It is the newest of all, yet must
                // not appear in the lists of single heroes.
                store.Reviews.Write(new(0, me, now, "Brave", [new() { id = 1 }, new() { id = 2 }]));
                // Hero 1 gets two likes, hero 2 one dislike and hero 3 nothing. That makes 2, -1
                // and 0, hence the order 1 3 2 from the best and 2 3 1 from the worst.
                foreach (var (hero, reader, vote) in new[] { (1, 7, 1), (1, 8, 1), (2, 7, 2) })
                    store.Reviews.Vote(store.Reviews.Of(me).First(review => review.About == $"{hero}"), reader, vote,
                        now.AddDays(-1)); // The clock was ahead when the reviews were written.
                return true;
            });
        Assert.That(new[] { 0, 1, 2 }.Select(Order), Is.EqualTo(new[] { "3 2 1", "1 3 2", "2 3 1" }),
            "newest, best and worst first");
        Assert.That(Player.Ask("Game/AnalyticsHeroReviewMyList", ("page", 2), ("sort", 0))["list"]!.AsArray(),
            Is.Empty);
        Assert.That(Player.Ask("Game/AnalyticsHeroLineUpReviewMyList", ("page", 1), ("sort", 0))["list"]!.AsArray(),
            Has.Count.EqualTo(1));
        Assert.That((string?)Player.Ask("Game/AnalyticsHeroTopRecommend", ("hero_id", 3))["nickname"], Is.Not.Empty);
        // Each kind of review can be opened only by the request for its own kind, although the
        // number exists for the other one as well.
        foreach (var (kind, other) in new[] { ("Hero", "HeroLineUp"), ("HeroLineUp", "Hero") })
        {
            var seq = Player.Ask($"Game/Analytics{kind}ReviewMyList", ("page", 1), ("sort", 0))["list"]![0]!["seq"]!;
            Assert.That(
                (Player.Refusal($"Game/Analytics{kind}ReviewInfo", ("seq", seq)),
                    Player.Refusal($"Game/Analytics{other}ReviewInfo", ("seq", seq))),
                    Is.EqualTo(((ErrorCode)0, ErrorCode.NotThere)));
        }

        string Order(int sort) =>
            string.Join(' ',
                Player.Ask("Game/AnalyticsHeroReviewMyList", ("page", 1), ("sort", sort))["list"]!.AsArray()
                    .Select(node => node!["hero_id"]));
    }

    /// <summary>The damage was measured in challenges. Enemies elsewhere are weaker or stronger.</summary>
    [TestCase(1, 14, 2, 0.96)]
    [TestCase(2, 2, 0, 0.46)]
    [TestCase(3, 11, 20, 0.515)]
    [TestCase(4, 9400, 2, 1.6)]
    [TestCase(5, 3, 0, 0.9)]
    public void Damage_of_heroes_is_shown_for_the_chosen_place(int kind, int v1, int v2, double share)
    {
        // Sort 3 orders by damage given and sort 4 by damage taken.
        for (int sort = 3; sort <= 4; sort++)
        {
            var rows =
                Player.Ask("Game/AnalyticsHeroRankList", ("sort", sort), ("v1", v1), ("v2", v2),
                    ("kind", kind))["list"]!.AsArray();
            Assert.That(rows.Select(row => (int)row!["seq"]!), Is.EqualTo(Enumerable.Range(1, rows.Count)));
            Assert.That(rows.Select(row => (int)row![sort == 3 ? "give_damage" : "get_damage"]!),
                Is.Ordered.Descending.And.Not.Empty);
            // Both measured values are multiplied by the same share, so 1000 becomes 960 in the
            // first case. The tolerance of 1 allows for whole numbers in the reply.
            foreach (var row in rows)
                Assert.That(new[] { (int)row!["give_damage"]!, (int)row["get_damage"]! },
                    Is.EqualTo(Content.Damage[(int)row["hero_id"]!].Select(damage => damage * share)).Within(1));
        }
    }

    [Test]
    public void Review_of_a_lineup_shows_its_formation_and_chain_attack()
    {
        var writer = Content.Bots.All.Single(bot => bot.id == 41);
        var review =
            Player.Ask("Game/AnalyticsHeroLineUpReviewList", ("page", 1), ("sort", 0),
                ("lineup", string.Join(',', writer.lineup)))["list"]!
                .AsArray().First(node => (string?)node!["nickname"] == writer.nickname)!;
        // The formation travels as one encoded number and the chain as ids joined by commas.
        Assert.That(((int)review["formation"]!, (string?)review["chain_attack"], review["hero_info"]!.AsArray().Count),
            Is.EqualTo((FormationCode.Encode(writer.formation), string.Join(',', writer.chain), 5)));
        // For a single hero, hero_info is one object instead of an array, and formation and chain
        // are empty.
        var single = Notes(Player, RedHood, sort: 0)["list"]![0]!;
        Assert.That(((int)single["formation"]!, (string?)single["chain_attack"], (int)single["hero_info"]!["id"]!),
            Is.EqualTo((0, "", RedHood)));
    }
}
