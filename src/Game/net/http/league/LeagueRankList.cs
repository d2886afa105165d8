namespace Fablemarch.Game.Net.Http;

/// <summary>The league ranking. Each list has one entry per player.</summary>
public sealed class LeagueRankList : HttpHandler
{
    /// <summary>Seconds after which the server renews the ranking.</summary>
    internal const float Interval = 600;

    public int[] rank { get; set; } = [];

    public int[] banner { get; set; } = [];

    public int[] wp { get; set; } = [];

    public string[] nickname { get; set; } = [];

    public string[] clanname { get; set; } = [];

    public override bool MayGetLost => true;

    /// <param name="elapsed">
    /// Called instead of the callback if the last request was less than <see cref="Interval"/> seconds ago, with the seconds since then.
    /// </param>
    public static void Request(Action<LeagueRankList>? callback, Action<float> elapsed) => Ask(new { t = 1 }, callback, Interval, elapsed);
}
