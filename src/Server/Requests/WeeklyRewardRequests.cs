/*
 * Shows weekly and monthly rankings and pays out their prizes. Most public requests are pairs that
 * call Info, Banner or Pay with isMonth, which selects the period. Scores come from the tables of
 * WeeklyRewardRankings, while waiting prizes come from its GetProgress and are collected through
 * Take. Info and Banner cover the running period; WeeklyRewardTopUser looks up winners in the
 * previous week.
 */
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Requests for weekly and monthly rankings and their rewards.</summary>
static class WeeklyRewardRequests
{
    const int ShownRanks = 50; // Number of players in each ranking.

    /// <summary>Returns whether rewards are waiting, and the winner of each ranking in the previous week.</summary>
    public static object WeeklyRewardTopUser(RequestContext context)
    {
        // Weekly or Monthly is null when no such reward is waiting.
        var mine = WeeklyRewardRankings.GetProgress(context);
        var past = RankingPeriod.At(context.Now, isMonth: false).Last;
        // Each configured ranking gets an entry, even without players: its nickname is then empty.
        // Winners are those of the week, also when a monthly reward is waiting.
        return new
        {
            weekly_reward = mine.Weekly != null, monthly_reward = mine.Monthly != null,
            info = context.Content.WeeklyRewards.Keys.Select(id =>
                new RewardFirstUser { id = id,
                    nickname = WeeklyRewardRankings.Table(context, past, (WeeklyRewardKind)id)
                        .FirstOrDefault()?.Nickname ?? "" }),
        };
    }

    /// <summary>
    /// Only displays the waiting rewards; the gold and chips are credited in Pay. Without a waiting
    /// reward, the lists are empty and the amounts 0.
    /// </summary>
    public static object WeeklyRewardAwardList(RequestContext context)
    {
        var progress = WeeklyRewardRankings.GetProgress(context);
        var (week, month) = (progress.Weekly, progress.Monthly);
        return new
        {
            weekly_reward_list = week?.Places ?? [],
            monthly_reward_list = month?.Places ?? [],
            weekly_reward_gold = week?.Gold ?? 0,
            weekly_reward_chip = week?.Chip ?? 0,
            monthly_reward_gold = month?.Gold ?? 0,
            monthly_reward_chip = month?.Chip ?? 0,
        };
    }

    public static object WeeklyRewardInfo(RequestContext context) => Info(context, isMonth: false);

    public static object MonthlyRewardInfo(RequestContext context) => Info(context, isMonth: true);

    public static object WeeklyRewardMyAward(RequestContext context)
    {
        // The result isn't used, so the call matters only for its effect on the state. The places
        // below belong to the running week and month, not to the waiting rewards.
        WeeklyRewardRankings.GetProgress(context);
        return new { weekly_reward_list = WeeklyRewardRankings.PlacesOf(context,
            RankingPeriod.At(context.Now, isMonth: false)),
            monthly_reward_list = WeeklyRewardRankings.PlacesOf(context,
                RankingPeriod.At(context.Now, isMonth: true)) };
    }

    public static object BannerWeeklyRewardInfo(RequestContext context) => Banner(context, isMonth: false);

    public static object BannerMonthlyRewardInfo(RequestContext context) => Banner(context, isMonth: true);

    public static object WeeklyRewardRecv(RequestContext context) => Pay(context, isMonth: false);

    public static object MonthlyRewardRecv(RequestContext context) => Pay(context, isMonth: true);

    /// <summary>
    /// The prize comes from Take and not from the request, so the game can't name an amount.
    /// Nothing is credited if Take returns null.
    /// </summary>
    static JsonObject Pay(RequestContext context, bool isMonth)
    {
        if (WeeklyRewardRankings.Take(context, isMonth) is not { } prize)
            throw new RequestRefusedException(ErrorCode.Over); // The next week or month has begun.
        context.Account.Earn(prize.Gold, prize.Chip);
        return context.WithTotals(new { r_gold = prize.Gold, r_chip = prize.Chip });
    }

    static object Info(RequestContext context, bool isMonth)
    {
        var (period, kind) = (RankingPeriod.At(context.Now, isMonth), GetRequestedKind(context));
        var table = WeeklyRewardRankings.Table(context, period, kind);
        // Read from the account's own points instead of the shown list, so a player below the last
        // shown rank still sees score and rank. Without an entry the score is 0.
        int my_score = context.Account.Points.GetValueOrDefault(period.TableOf(kind));
        // Stored as an array because it is used twice: for the places and for their ranks, which
        // Zip pairs by position.
        Ranking.Place[] shown = [.. table.Take(ShownRanks)];
        // The player's rank is sought in the whole table, not just in the shown part. A score of 0
        // gives rank 0, which means unranked.
        return new
        {
            list = shown.Zip(LeagueRanking.RanksOf(shown), (place, rank) =>
                new RewardRankUser { rank = rank, nickname = place.Nickname, score = place.Points }),
            my_rank = my_score > 0 ? table.RankOf(my_score) : 0, my_score,
        };
    }

    /// <summary>
    /// Describes any player by nickname, not just the one who asks. The ranking determines which of
    /// the owner's lineups is shown.
    /// </summary>
    static object Banner(RequestContext context, bool isMonth)
    {
        var kind = GetRequestedKind(context);
        var owner = context.Find(context.Text("nickname")) ?? throw new RequestRefusedException(ErrorCode.NobodyFound);
        // The indexer finds an entry because GetRequestedKind accepts only keys of WeeklyRewards.
        int lineup = context.Content.WeeklyRewards[(int)kind].Lineup;
        long point = WeeklyRewardRankings.Table(context, RankingPeriod.At(context.Now, isMonth), kind)
            .PointsOf(owner.Nickname);
        return new
        {
            banner = BannerRequests.TextOf(context, owner),
            line_up = string.Join(',', owner.GetLineupIds(lineup)),
            line_up_skin = string.Join(',', owner.GetLineupSkins(lineup)),
            point,
        };
    }

    /// <summary>
    /// A cast alone would accept any number, so the id must be a key of the configured rankings
    /// first. Info and Banner rely on this before they use a table.
    /// </summary>
    static WeeklyRewardKind GetRequestedKind(RequestContext context) =>
        context.Content.WeeklyRewards.ContainsKey(context.Int("id"))
            ? (WeeklyRewardKind)context.Int("id")
            : throw new RequestRefusedException(ErrorCode.Unclear);
}
