namespace Fablemarch.Game.Net.Http;

/// <summary>What others have written about five, a page at a time.</summary>
public sealed class AnalyticsHeroLineUpReviewList : ReviewList<ReviewLineupInfo>
{
    /// <param name="page">From 1.</param>
    /// <param name="sort">0 by votes, 1 by date.</param>
    /// <param name="lineup">The five with commas between them, in any order.</param>
    public static void Request(int page, int sort, string lineup, Action<AnalyticsHeroLineUpReviewList>? callback) => Ask(new { page, sort, lineup }, callback);
}
