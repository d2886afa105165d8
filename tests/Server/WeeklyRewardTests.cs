/*
 * Checks how points turn into rankings and rewards of a week and of a month, how bots score, and
 * how old periods disappear. Score writes points under the table names that RankingPeriod derives
 * from the current time, Time.Reach then moves past the end of the period, and Waits or a list of
 * awards tells what can be collected. A period begins at one o'clock, on Monday or on the first of
 * the month, and its reward can be collected until the next one has ended. Points must therefore
 * be set before the clock passes that hour.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>The weekly and monthly rankings. The tests move the clock forward.</summary>
public sealed class WeeklyRewardTests : ServerBed
{
    /// <summary>
    /// The contest whose points Score sets through WeeklyRewardKind.StagePoints.
    /// </summary>
    const int Tales = 3;

    [Test]
    public async Task Week_and_month_end_once_and_a_reward_expires_with_the_next_period()
    {
        Time.Reach(new(2026, 6, 28, 12, 0, 0)); // A Sunday. The month ends on the following Tuesday.
        Score(5_000_000);
        Assert.That(Waits(), Is.EqualTo((false, false)));
        Assert.That(
            ((string[])["weekly_reward_gold", "weekly_reward_chip", "monthly_reward_gold", "monthly_reward_chip"])
                .Select(name => (int)Player.Ask("Game/WeeklyRewardAwardList")[name]!), Is.All.Zero);
        // The week ends on Monday at 1:00, not at midnight, so the last minute before it brings
        // nothing yet.
        Time.Reach(new(2026, 6, 29, 0, 59, 0));
        Assert.That(Waits(), Is.EqualTo((false, false)), "the week isn't over");
        Time.Reach(new(2026, 6, 29, 1, 0, 1));
        Assert.That(Waits(), Is.EqualTo((true, false)));
        var list = Player.Ask("Game/WeeklyRewardAwardList");
        Assert.That((int)list["weekly_reward_gold"]!,
            Is.EqualTo(WeeklyRewardPayout.Of(Content.WeeklyRewards[Tales].Gold, 1, isMonth: false)));
        // The month has ended in the middle of the next week. The weekly reward was not collected
        // and waits beside the monthly one.
        Time.Reach(new(2026, 7, 1, 1, 0, 1));
        Assert.That(Waits(), Is.EqualTo((true, true)));
        int gold = ReadAccount().Gold;
        // The first request pays and the second is refused with 48; the tuple evaluates them in
        // this order.
        Assert.That(((int)Player.Ask("Game/MonthlyRewardRecv")["r_gold"]!, Player.Error("Game/MonthlyRewardRecv")),
            Is.EqualTo((WeeklyRewardPayout.Of(Content.WeeklyRewards[Tales].Gold, 1, isMonth: true), "48")));
        Assert.That(ReadAccount().Gold, Is.GreaterThan(gold));
        Time.Reach(new(2026, 7, 6, 1, 0, 1));
        Assert.That(Waits(), Is.EqualTo((false, false)), "the next week had no points, and the old reward has expired");

        // The ranking is compared as text, rows and order included. After the restart another
        // player asks for it, so it can't come from the state of the first connection.
        string table = Table();
        int port = Server.Address.Port;
        Player.Dispose();
        await Server.DisposeAsync();
        await StartServer(port);
        Player.Register("Sindbad");
        Assert.That(Table(), Is.EqualTo(table), "the ranking stays after a restart");
    }

    [Test]
    public void Week_that_a_wrong_clock_ended_too_soon_pays_only_the_rest()
    {
        var row = Content.WeeklyRewards[Tales];
        int gold = WeeklyRewardPayout.Of(row.Gold, 1, isMonth: false),
            chip = WeeklyRewardPayout.Of(row.Chip, 1, isMonth: false);
        // The cases are nothing paid, half the gold with all chips, everything but one chip, and
        // everything. The rest is what the list must show, and a reward waits as long as a single
        // chip is missing.
        foreach (var (paidGold, paidChip) in new[] { (0, 0), (gold / 2, chip), (gold, chip - 1), (gold, chip) })
        {
            // A week later for each case, so the payments of the case before belong to another
            // period.
            Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(7));
            var ended = RankingPeriod.At(Time.GetUtcNow().UtcDateTime, isMonth: false);
            Score(5_000_000);
            // Notes the payment while the week is still running, as a clock that was ahead would
            // have done. The key is the table of the week that ends below.
            Change(account => account.WeeklyRewards.Paid = new() { [ended.TableOf(default)] = [paidGold, paidChip] });
            Time.Reach(ended.Next.Begin.AddSeconds(1));
            var list = Player.Ask("Game/WeeklyRewardAwardList");
            Assert.That((Waits().Week, (int)list["weekly_reward_gold"]!, (int)list["weekly_reward_chip"]!),
                Is.EqualTo((paidGold + paidChip < gold + chip, gold - paidGold, chip - paidChip)));
        }
    }

    /// <summary>Sets the points of the week and of the month.</summary>
    void Score(int points) => Change(account =>
    {
        // The week and the month have separate tables, so the points must be entered twice.
        foreach (bool isMonth in (ReadOnlySpan<bool>)[false, true])
            account.Points[RankingPeriod.At(Time.GetUtcNow().UtcDateTime, isMonth)
                .TableOf(WeeklyRewardKind.StagePoints)] = points;
        account.WeeklyRewards.Week = RankingPeriod.At(Time.GetUtcNow().UtcDateTime, false).Number;
        account.WeeklyRewards.Month = RankingPeriod.At(Time.GetUtcNow().UtcDateTime, true).Number;
    });

    (bool Week, bool Month) Waits()
    {
        var reply = Player.Ask("Game/WeeklyRewardTopUser", ("t", 1));
        return ((bool)reply["weekly_reward"]!, (bool)reply["monthly_reward"]!);
    }

    string Table() => Player.Ask("Game/WeeklyRewardInfo", ("id", Tales))["list"]!.ToJsonString();

    /// <summary>
    /// Bots who play twice as much. In two contests only the best battle of a day counts, which is then a little
    /// better.
    /// </summary>
    [TestCase((int)WeeklyRewardKind.WonStages, 2)]
    [TestCase((int)WeeklyRewardKind.WinningHeroes, 1.3)]
    [TestCase((int)WeeklyRewardKind.StagePoints, 2)]
    [TestCase((int)WeeklyRewardKind.ChallengeLevels, 2)]
    [TestCase((int)WeeklyRewardKind.LeaguePoints, 2)]
    [TestCase((int)WeeklyRewardKind.DefencePoints, 1.06)]
    [TestCase((int)WeeklyRewardKind.SummonPoints, 1.12)]
    [TestCase((int)WeeklyRewardKind.SummonParts, 2)]
    [TestCase((int)WeeklyRewardKind.TombstoneWins, 2)]
    public void Bots_score_in_each_contest_as_often_as_they_play(int kind, double more)
    {
        var week = new RankingPeriod(IsMonth: false, 3000);
        // The copy changes the plays of this one bot and leaves the shared content alone.
        var bot = Content.Bots.All.First(bot => bot.tier == 6) with { plays_a_day = 20 };
        // The share is the part of the week that has passed: 3 / 7.0 counts the hours of the first
        // three days.
        int Points(int plays, double share) =>
            BotWeeklyPoints.Of(Content, bot with { plays_a_day = plays }, week, (WeeklyRewardKind)kind,
                Bots.CountHours(week.Begin, week.Begin + share * TimeSpan.FromDays(7), TimeZoneInfo.Utc));
        int whole = Points(20, 1);
        // No time gives no points, three days give three sevenths, and twice the plays give the
        // factor of the case. The tolerance is 2 % of the full week plus 2 points, so 22 for a
        // week of 1000.
        Assert.That(new[] { Points(20, 0), Points(20, 3 / 7.0), Points(40, 1) },
            Is.EqualTo(new[] { 0, whole * 3 / 7.0, whole * more }).Within(0.02 * whole + 2));
    }

    [Test]
    public void Contest_shows_its_last_winner_and_the_lineup_that_counts_for_it()
    {
        Time.Reach(new(2026, 6, 28, 12, 0, 0));
        Score(5_000_000);
        Change(account =>
        {
            // Gives each lineup different text, so that the reply reveals which one was used. With
            // five heroes, lineup 2 gets the last three followed by 0,0.
            foreach (var (kind, lineup) in account.Lineups.Index())
                lineup.line_up[0] =
                    string.Join(',', account.Heroes.Select(hero => hero.id).Skip(kind).Concat(new int[kind]).Take(5));
        });
        // ToList sends the requests now, while the week with the points is still running.
        var kinds =
            Content.WeeklyRewards.Keys.Select(id =>
                (string?)Player.Ask("Game/BannerWeeklyRewardInfo", ("id", id), ("nickname", "Aladdin"))["line_up"])
                .ToList();
        // The numbers are the kinds of lineup in the order of the contests: the first four use
        // lineup 1, the fifth lineup 2, and so on.
        Assert.That(kinds,
            Is.EqualTo(new[] { 1, 1, 1, 1, 2, 3, 4, 4, 1 }.Select(kind => ReadAccount().Lineups[kind].line_up[0])));
        Assert.That(
            new[] { 1, Tales }.Select(id =>
                (int)Player.Ask("Game/BannerWeeklyRewardInfo", ("id", id), ("nickname", "Aladdin"))["point"]!),
                Is.EqualTo(new[] { 0, 5_000_000 }));
        // Exactly 1:00 already belongs to the new week, so the last winners are known without
        // another second.
        Time.Reach(new(2026, 6, 29, 1, 0, 0));
        var winners = Player.Ask("Game/WeeklyRewardTopUser", ("t", 1))["info"]!.AsArray();
        Assert.That(winners.Where(node => (string?)node!["nickname"] == "Aladdin").Select(node => (int)node!["id"]!),
            Is.EqualTo(new[] { Tales }));
    }

    [Test]
    public void Points_and_payments_of_older_periods_are_deleted()
    {
        // Twelve Sundays in a row, enough to pass several ends of weeks and months.
        int[] counts = [.. Enumerable.Range(0, 12).Select(week =>
        {
            Time.Reach(new DateTime(2026, 6, 7, 12, 0, 0).AddDays(7 * week));
            foreach (string request in (string[])["LeagueMain", "WeeklyRewardRecv", "MonthlyRewardRecv"])
                Player.Ask($"Game/{request}");
            // The pattern just gives the changed account a name inside the expression; var matches
            // anything, so the 0 is never used.
            return Change(account =>
            {
                foreach (bool isMonth in (bool[])[false, true])
                    account.Points[RankingPeriod.At(Time.GetUtcNow().UtcDateTime, isMonth)
                        .TableOf(WeeklyRewardKind.StagePoints)] = 500;
            }) is var account ? account.Points.Count + account.WeeklyRewards.Paid.Count : 0;
        })];
        // The number of entries varies with the ends of the months, so the two halves are compared
        // by their maximum. Entries that were never deleted would make the second half larger.
        Assert.That(counts[6..].Max(), Is.LessThanOrEqualTo(counts[..6].Max()));
    }

    /// <summary>
    /// Within the first hour of January the month is still that of December; at 1:00 the new one
    /// begins.
    /// </summary>
    [TestCase("2026-05-04 12:00", "2026-05-01 01:00")]
    [TestCase("2026-12-31 23:59", "2026-12-01 01:00")]
    [TestCase("2027-01-01 00:59", "2026-12-01 01:00")]
    [TestCase("2027-01-01 01:00", "2027-01-01 01:00")]
    public void Ranking_of_a_month_begins_on_its_first_day_one_hour_after_midnight(DateTime now, DateTime begin) =>
        Assert.That(RankingPeriod.At(now, isMonth: true).Begin, Is.EqualTo(begin));

    [Test]
    public void Week_and_month_are_ranked_separately()
    {
        Player.Ask("Game/WeeklyRewardTopUser");
        Change(account =>
        {
            // Different points for week and month make it visible if a request reads the wrong
            // table.
            foreach (var (isMonth, points) in new[] { (false, 100), (true, 900) })
                account.Points[RankingPeriod.At(Time.GetUtcNow().UtcDateTime, isMonth)
                    .TableOf(WeeklyRewardKind.StagePoints)] = points;
        });
        foreach (var (period, points) in new[] { ("Weekly", 100), ("Monthly", 900) })
        {
            var info = Player.Ask($"Game/{period}RewardInfo", ("id", Tales));
            Assert.That(
                ((int)info["my_score"]!,
                    (int)Player.Ask($"Game/Banner{period}RewardInfo", ("id", Tales),
                        ("nickname", "Aladdin"))["point"]!), Is.EqualTo((points, points)));
            // The name of the list is built from the period, such as weekly_reward_list. Its first
            // entry must show the same rank as the ranking itself.
            Assert.That(
                (int)Player.Ask("Game/WeeklyRewardMyAward")[$"{period.ToLowerInvariant()}_reward_list"]![0]!["rank"]!,
                Is.EqualTo((int)info["my_rank"]!));
        }
    }
}
