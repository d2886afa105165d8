namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the current league ranking. Each list in the reply has one entry per player.</summary>
public sealed class LeagueRankList : BackgroundRequest
{
    /// <summary>
    /// Minimum number of seconds between two requests. The server doesn't renew the ranking more often.
    /// </summary>
    internal const float RequestInterval = 600;

    public int[] rank { get; set; } = [];

    public int[] banner { get; set; } = [];

    public int[] wp { get; set; } = [];

    public string[] nickname { get; set; } = [];

    public string[] clanname { get; set; } = [];

    /// <param name="elapsed">
    /// Called instead of the callback if the last request was less than <see cref="RequestInterval"/> seconds ago, with
    /// the seconds since then.
    /// </param>
    public static void Request(Action<LeagueRankList>? callback, Action<float> elapsed) =>
        Ask(new { t = 1 }, callback, RequestInterval, elapsed);
}
