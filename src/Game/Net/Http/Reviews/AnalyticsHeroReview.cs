namespace Fablemarch.Game.Net.Http;

/// <summary>Request that publishes a review of a hero.</summary>
public sealed class AnalyticsHeroReview : ReviewWrite
{
    public static void Request(string msg, int hero_id, Action<ReviewWrite> callback) =>
        Ask<AnalyticsHeroReview>(new { msg, hero_id }, callback);
}
