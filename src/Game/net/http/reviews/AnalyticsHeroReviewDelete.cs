namespace Fablemarch.Game.Net.Http;

/// <summary>Rubs out one of the player's own notes.</summary>
public sealed class AnalyticsHeroReviewDelete : HttpHandler
{
    public static void Request(int seq, Action<HttpHandler> callback) => Ask<AnalyticsHeroReviewDelete>(new { seq }, callback);
}
