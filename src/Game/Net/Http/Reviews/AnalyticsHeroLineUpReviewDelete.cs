namespace Fablemarch.Game.Net.Http;

/// <summary>Request that deletes the player's review of a lineup.</summary>
public sealed class AnalyticsHeroLineUpReviewDelete : HttpHandler
{
    public static void Request(int seq, Action<HttpHandler> callback) =>
        Ask<AnalyticsHeroLineUpReviewDelete>(new { seq }, callback);
}
