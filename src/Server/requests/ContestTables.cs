/*
 * Answers the requests about the weekly and monthly contests: standings, the banner and heroes of
 * somebody in them, and the caller's own prizes with their payout. The weekly and monthly requests
 * come in pairs that differ only in the isMonth flag they hand to Info, Banner or Pay. Asked turns
 * the id of the request into a Contest, and that contest together with the Period of call.Now
 * selects the table to read.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The tables of all contests: who leads what, with whom, and what waits for oneself.</summary>
[Answers("Game")]
static class ContestTables
{
    const int Rows = 50;

    /// <summary>Also who won the contests of last week.</summary>
    public static object WeeklyRewardTopUser(Call call)
    {
        var mine = Contests.Of(call);
        // The winners come from the week's Last, not from the running week. The first row of that
        // table counts as the winner, and a table without rows gives an empty nickname.
        var past = Period.At(call.Now, isMonth: false).Last;
        return new
        {
            weekly_reward = mine.Weekly != null, monthly_reward = mine.Monthly != null,
            info = call.World.Contests.Keys.Select(id =>
                new RewardFirstUser { id = id, nickname = Contests.Table(call, past, (Contest)id).FirstOrDefault()?.Nickname ?? "" }),
        };
    }

    public static object WeeklyRewardAwardList(Call call)
    {
        // A missing prize becomes empty lists and zeros, so the answer has the same shape with and
        // without one.
        var (week, month) = (Contests.Of(call).Weekly, Contests.Of(call).Monthly);
        return new
        {
            weekly_reward_list = week?.Places ?? [], monthly_reward_list = month?.Places ?? [],
            weekly_reward_gold = week?.Gold ?? 0, weekly_reward_chip = week?.Chip ?? 0, monthly_reward_gold = month?.Gold ?? 0,
            monthly_reward_chip = month?.Chip ?? 0,
        };
    }

    public static object WeeklyRewardInfo(Call call) => Info(call, isMonth: false);

    public static object MonthlyRewardInfo(Call call) => Info(call, isMonth: true);

    public static object WeeklyRewardMyAward(Call call)
    {
        Contests.Of(call);
        return new { weekly_reward_list = Contests.PlacesOf(call, Period.At(call.Now, isMonth: false)),
            monthly_reward_list = Contests.PlacesOf(call, Period.At(call.Now, isMonth: true)) };
    }

    public static object BannerWeeklyRewardInfo(Call call) => Banner(call, isMonth: false);

    public static object BannerMonthlyRewardInfo(Call call) => Banner(call, isMonth: true);

    public static object WeeklyRewardRecv(Call call) => Pay(call, isMonth: false);

    public static object MonthlyRewardRecv(Call call) => Pay(call, isMonth: true);

    /// <summary>
    /// Contests.Take gives the prize or null, and null is refused before the account changes.
    /// r_gold and r_chip tell the prize alone, without what the account held before.
    /// </summary>
    static JsonObject Pay(Call call, bool isMonth)
    {
        if (Contests.Take(call, isMonth) is not { } prize) throw new Refusal(ErrorCode.Missing);
        (call.Account.Gold, call.Account.Chip) = (call.Account.Gold + prize.Gold, call.Account.Chip + prize.Chip);
        return call.WithTotals(new { r_gold = prize.Gold, r_chip = prize.Chip });
    }

    static object Info(Call call, bool isMonth)
    {
        var (period, contest) = (Period.At(call.Now, isMonth), Asked(call));
        // The table is cut to Rows only for the list that is sent. The caller's own rank is sought
        // in the whole table, and is 0 without a score.
        var table = Contests.Table(call, period, contest);
        // The score lies in the account's Points under a key made from period and contest
        // together; no entry counts as 0.
        int my_score = call.Account.Points.GetValueOrDefault(period.TableOf(contest));
        return new
        {
            list = table.Take(Rows).Select((place, i) => new RewardRankUser { rank = i + 1, nickname = place.Nickname, score = place.Points }),
            my_rank = my_score > 0 ? GreenTable.RankOf(table, call.Account.Nickname, my_score) : 0, my_score,
        };
    }

    static object Banner(Call call, bool isMonth)
    {
        var contest = Asked(call);
        var owner = call.Find(call.Text("nickname")) ?? throw new Refusal(ErrorCode.NobodyFound);
        int lineup = call.World.Contests[(int)contest].Lineup;
        // Points are found by nickname in the whole table, so the owner need not be among the
        // first rows; somebody who isn't in it gets 0.
        long point = Contests.Table(call, Period.At(call.Now, isMonth), contest).Find(place => place.Nickname == owner.Nickname)?.Points ?? 0;
        return new { banner = Banners.Of(call, owner), line_up = string.Join(',', owner.Five(lineup)), line_up_skin = string.Join(',', owner.Worn(lineup)),
            point };
    }

    /// <summary>
    /// A cast from int to an enum succeeds for any number, so this check is what keeps unknown ids
    /// away from the lookups by contest.
    /// </summary>
    static Contest Asked(Call call) => call.World.Contests.ContainsKey(call.Int("id")) ? (Contest)call.Int("id") : throw new Refusal(ErrorCode.Unclear);
}
