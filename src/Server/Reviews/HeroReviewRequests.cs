/*
 * Passes requests about hero reviews on to ReviewOperations, which does the work shared with
 * lineups, and supplies only what is particular to heroes: a key made from a single hero ID, the
 * player's own hero and the time of the last hero review.
 */
namespace Fablemarch.Server;

/// <summary>Requests to read, write and vote on reviews of heroes.</summary>
static class HeroReviewRequests
{
    public static object AnalyticsHeroReviewList(RequestContext context) =>
        ReviewOperations.List(context, Hero(context));

    public static object AnalyticsHeroTopRecommend(RequestContext context) =>
        ReviewOperations.Top(context, Hero(context));

    public static object AnalyticsHeroReview(RequestContext context)
    {
        var (account, id) = (context.Account, context.Int("hero_id"));
        // Write changes this copy. It goes back to the account only after Write returns, so a
        // refused review doesn't start a new waiting time.
        var last = account.LastHeroReview;
        var review = new StoredReview(0, account.Id, context.Now, "", [account.GetHero(id)]);
        var answer = ReviewOperations.Write(context, review, ref last);
        account.LastHeroReview = last;
        return answer;
    }

    public static object AnalyticsHeroReviewDelete(RequestContext context) => ReviewOperations.Delete(context);

    public static object AnalyticsHeroReviewRecommend(RequestContext context) => ReviewOperations.Recommend(context);

    /// <summary>
    /// The number of a lineup's review is refused with NotThere.
    /// </summary>
    public static object AnalyticsHeroReviewInfo(RequestContext context) =>
        ReviewOperations.Info(context, isLineup: false);

    public static object AnalyticsHeroReviewMyList(RequestContext context) =>
        ReviewOperations.Mine(context, isLineup: false);

    static string Hero(RequestContext context) => StoredReview.KeyOf([context.Int("hero_id")]);
}
