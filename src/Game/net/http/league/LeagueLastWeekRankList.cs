namespace Fablemarch.Game.Net.Http;

/// <summary>How the league ended last week, a row at each index.</summary>
public sealed class LeagueLastWeekRankList : HttpHandler
{
    public int[] rank { get; set; } = [];

    public int[] wp { get; set; } = [];

    public string[] nickname { get; set; } = [];

    public string[] clanname { get; set; } = [];

    public override bool MayGetLost => true;

    /// <inheritdoc cref="LeagueRankList.Request"/>
    public static void Request(Action<LeagueLastWeekRankList>? callback, Action<float> elapsed) =>
        Ask(new { t = 1 }, callback, LeagueRankList.Interval, elapsed);
}
