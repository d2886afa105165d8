namespace Fablemarch.Game.Net.Http;

/// <summary>Request that deletes the player's review of a hero.</summary>
public sealed class AnalyticsHeroReviewDelete : HttpHandler
{
    public static void Request(int seq, Action<HttpHandler> callback) =>
        Ask<AnalyticsHeroReviewDelete>(new { seq }, callback);
}
