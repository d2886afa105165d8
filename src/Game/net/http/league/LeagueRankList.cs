namespace Fablemarch.Game.Net.Http;

/// <summary>The league's ranking, a row at each index.</summary>
public sealed class LeagueRankList : HttpHandler
{
    /// <summary>So often a ranking is made anew, in seconds.</summary>
    internal const float Interval = 600;

    public int[] rank { get; set; } = [];

    public int[] banner { get; set; } = [];

    public int[] wp { get; set; } = [];

    public string[] nickname { get; set; } = [];

    public string[] clanname { get; set; } = [];

    public override bool MayGetLost => true;

    /// <param name="elapsed">Told instead, with the seconds since then, when it was asked for a short while ago.</param>
    public static void Request(Action<LeagueRankList>? callback, Action<float> elapsed) => Ask(new { t = 1 }, callback, Interval, elapsed);
}
