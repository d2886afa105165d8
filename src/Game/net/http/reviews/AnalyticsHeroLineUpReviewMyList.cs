namespace Fablemarch.Game.Net.Http;

/// <summary>All that the player himself has written about fives.</summary>
public sealed class AnalyticsHeroLineUpReviewMyList : ReviewList<ReviewLineupInfo>
{
    /// <param name="sort">0 by date, 1 by votes for it, 2 by votes against it.</param>
    public static void Request(int sort, int page, Action<AnalyticsHeroLineUpReviewMyList>? callback) => Ask(new { sort, page }, callback);
}
