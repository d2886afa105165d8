namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the player's own reviews of lineups.</summary>
public sealed class AnalyticsHeroLineUpReviewMyList : ReviewList<ReviewLineupInfo>
{
    /// <param name="sort">0 by date, 1 by votes for the review, 2 by votes against it.</param>
    public static void Request(int sort, int page, Action<AnalyticsHeroLineUpReviewMyList>? callback) =>
        Ask(new { sort, page }, callback);
}
