namespace Fablemarch.Game.Net.Http;

/// <summary>The best note about five.</summary>
public sealed class AnalyticsHeroLineUpTopRecommend : TopReview
{
    /// <param name="lineup">The five with commas between them.</param>
    public static void Request(string lineup, Action<TopReview> callback) => Ask<AnalyticsHeroLineUpTopRecommend>(new { lineup }, callback);
}
