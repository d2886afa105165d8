namespace Fablemarch.Game.Net.Http;

/// <summary>Rubs out the player's own note about five.</summary>
public sealed class AnalyticsHeroLineUpReviewDelete : HttpHandler
{
    public static void Request(int seq, Action<HttpHandler> callback) => Ask<AnalyticsHeroLineUpReviewDelete>(new { seq }, callback);
}
