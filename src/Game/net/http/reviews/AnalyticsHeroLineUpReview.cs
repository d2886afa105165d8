namespace Fablemarch.Game.Net.Http;

/// <summary>Writes a note about one's own five.</summary>
public sealed class AnalyticsHeroLineUpReview : ReviewWrite
{
    /// <param name="kind">A <see cref="LineupManager.KIND"/>: whose lineup they are.</param>
    public static void Request(string msg, int kind, Action<ReviewWrite> callback) => Ask<AnalyticsHeroLineUpReview>(new { msg, kind }, callback);
}
