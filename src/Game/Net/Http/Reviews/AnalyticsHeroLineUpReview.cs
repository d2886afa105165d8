namespace Fablemarch.Game.Net.Http;

/// <summary>Request that publishes a review of one of the player's lineups.</summary>
public sealed class AnalyticsHeroLineUpReview : ReviewWrite
{
    /// <param name="kind">The battle mode of the lineup, as a number of <see cref="LineupManager.KIND"/>.</param>
    public static void Request(string msg, int kind, Action<ReviewWrite> callback) =>
        Ask<AnalyticsHeroLineUpReview>(new { msg, kind }, callback);
}
