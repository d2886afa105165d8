namespace Fablemarch.Game.Net.Http;

/// <summary>Says what the player thinks of a note about five.</summary>
public sealed class AnalyticsHeroLineUpReviewRecommend : HttpHandler
{
    /// <param name="recommend">1 for, 2 against, 0 takes it back.</param>
    public static void Request(int seq, int recommend, Action<HttpHandler> callback) =>
        Ask<AnalyticsHeroLineUpReviewRecommend>(new { seq, recommend }, callback);
}
