namespace Fablemarch.Game.Net.Http;

/// <summary>Says what the player thinks of a note.</summary>
public sealed class AnalyticsHeroReviewRecommend : HttpHandler
{
    /// <param name="recommend">1 for, 2 against, 0 takes it back.</param>
    public static void Request(int seq, int recommend, Action<HttpHandler> callback) => Ask<AnalyticsHeroReviewRecommend>(new { seq, recommend }, callback);
}
