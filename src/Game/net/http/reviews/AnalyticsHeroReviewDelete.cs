namespace Fablemarch.Game.Net.Http;

/// <summary>Deletes one of the player's reviews of heroes.</summary>
public sealed class AnalyticsHeroReviewDelete : HttpHandler
{
    public static void Request(int seq, Action<HttpHandler> callback) => Ask<AnalyticsHeroReviewDelete>(new { seq }, callback);
}
