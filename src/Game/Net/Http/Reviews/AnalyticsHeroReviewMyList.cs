namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the player's own reviews of heroes.</summary>
public sealed class AnalyticsHeroReviewMyList : ReviewList<ReviewInfo>
{
    /// <param name="sort">0 by date, 1 by votes for the review, 2 by votes against it.</param>
    public static void Request(int sort, int page, Action<AnalyticsHeroReviewMyList>? callback) =>
        Ask(new { sort, page }, callback);
}
