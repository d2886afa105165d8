namespace Fablemarch.Game.Net.Http;

/// <summary>The best review of a lineup.</summary>
public sealed class AnalyticsHeroLineUpTopRecommend : TopReview
{
    /// <param name="lineup">Ids of the five heroes, separated by commas.</param>
    public static void Request(string lineup, Action<TopReview> callback) => Ask<AnalyticsHeroLineUpTopRecommend>(new { lineup }, callback);
}
