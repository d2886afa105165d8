/*
 * Passes requests about lineup reviews on to ReviewOperations. Readers name the heroes in the
 * request, and they become a key for the search. Writers name only a kind, and the heroes,
 * formation and chain come from their account.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Requests to read, write and vote on reviews of lineups. The order of the heroes doesn't matter.</summary>
static class LineupReviewRequests
{
    public static object AnalyticsHeroLineUpReviewList(RequestContext context) =>
        ReviewOperations.List(context, ReadLineup(context));

    public static object AnalyticsHeroLineUpTopRecommend(RequestContext context) =>
        ReviewOperations.Top(context, ReadLineup(context));

    /// <summary>Writes a review about the player's own current lineup for a kind of battle.</summary>
    public static object AnalyticsHeroLineUpReview(RequestContext context)
    {
        var (account, kind) = (context.Account, context.Int("kind"));
        // The kind is used as an index below, so it must be checked first: with 4 lineups, 0 to 3
        // pass.
        if (kind < 0 || kind >= account.Lineups.Length) throw new RequestRefusedException(ErrorCode.Unclear);
        HeroInfo[] lineup = [.. account.GetLineup(kind)];
        // Only complete lineups can be reviewed, so one empty place is enough for a refusal.
        if (lineup.Length < PlayerLimits.LineupSize) throw new RequestRefusedException(ErrorCode.Missing);
        var (_, formation, chain) = account.Lineups[kind].GetActiveLineup();
        // Kept apart from LastHeroReview, so a player can review a hero and a lineup on the same
        // day.
        var last = account.LastLineupReview;
        var review = new StoredReview(0, account.Id, context.Now, "", lineup,
            FormationCode.Encode(RequestContext.Numbers(formation, PlayerLimits.LineupSize)), chain);
        var answer = ReviewOperations.Write(context, review, ref last);
        account.LastLineupReview = last;
        return answer;
    }

    public static object AnalyticsHeroLineUpReviewDelete(RequestContext context) => ReviewOperations.Delete(context);

    public static object AnalyticsHeroLineUpReviewRecommend(RequestContext context) =>
        ReviewOperations.Recommend(context);

    public static object AnalyticsHeroLineUpReviewInfo(RequestContext context) =>
        ReviewOperations.Info(context, isLineup: true);

    public static object AnalyticsHeroLineUpReviewMyList(RequestContext context) =>
        ReviewOperations.Mine(context, isLineup: true);

    /// <summary>
    /// Bots' reviews are grouped by KeyOf too, so a key built in another way wouldn't find them.
    /// </summary>
    static string ReadLineup(RequestContext context) =>
        StoredReview.KeyOf(context.Ints("lineup", PlayerLimits.LineupSize));
}
