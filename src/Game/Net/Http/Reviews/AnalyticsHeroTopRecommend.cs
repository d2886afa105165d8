namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the review of a hero that has the most votes.</summary>
public sealed class AnalyticsHeroTopRecommend : TopReview
{
    public static void Request(int hero_id, Action<TopReview> callback) =>
        Ask<AnalyticsHeroTopRecommend>(new { hero_id }, callback);
}
