namespace Fablemarch.Game.Net.Http;

/// <summary>Request for a page of reviews of a lineup by all players.</summary>
public sealed class AnalyticsHeroLineUpReviewList : ReviewList<ReviewLineupInfo>
{
    /// <param name="page">From 1.</param>
    /// <param name="sort">0 by votes, 1 by date.</param>
    /// <param name="lineup">Ids of the five heroes in any order, separated by commas.</param>
    public static void Request(int page, int sort, string lineup, Action<AnalyticsHeroLineUpReviewList>? callback) =>
        Ask(new { page, sort, lineup }, callback);
}
