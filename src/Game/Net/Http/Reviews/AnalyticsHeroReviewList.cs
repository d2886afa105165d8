namespace Fablemarch.Game.Net.Http;

/// <summary>Request for a page of reviews of a hero by all players.</summary>
public sealed class AnalyticsHeroReviewList : ReviewList<ReviewInfo>
{
    /// <param name="page">From 1.</param>
    /// <param name="sort">0 by votes, 1 by date.</param>
    public static void Request(int page, int sort, int hero_id, Action<AnalyticsHeroReviewList>? callback) =>
        Ask(new { page, sort, hero_id }, callback);
}
