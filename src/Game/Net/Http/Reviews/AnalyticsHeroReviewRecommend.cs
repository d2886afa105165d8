namespace Fablemarch.Game.Net.Http;

/// <summary>Request that votes for or against another player's review of a hero.</summary>
public sealed class AnalyticsHeroReviewRecommend : HttpHandler
{
    /// <param name="recommend">1 for, 2 against, 0 to withdraw the vote.</param>
    public static void Request(int seq, int recommend, Action<HttpHandler> callback) =>
        Ask<AnalyticsHeroReviewRecommend>(new { seq, recommend }, callback);
}
