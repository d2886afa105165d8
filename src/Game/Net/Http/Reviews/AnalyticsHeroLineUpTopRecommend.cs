namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the review of a lineup that has the most votes.</summary>
public sealed class AnalyticsHeroLineUpTopRecommend : TopReview
{
    /// <param name="lineup">Ids of the five heroes, separated by commas.</param>
    public static void Request(string lineup, Action<TopReview> callback) =>
        Ask<AnalyticsHeroLineUpTopRecommend>(new { lineup }, callback);
}
