namespace Fablemarch.Game.Net.Http;

/// <summary>The best review of a hero.</summary>
public sealed class AnalyticsHeroTopRecommend : TopReview
{
    public static void Request(int hero_id, Action<TopReview> callback) => Ask<AnalyticsHeroTopRecommend>(new { hero_id }, callback);
}
