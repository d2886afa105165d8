namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request for statistics of lineups in a battle mode: how often they are used and how often they win.
/// </summary>
public sealed class AnalyticsHeroLineUpRankList : BackgroundRequest
{
    public Row[] list { get; set; } = [];

    protected override string[] Needed => ["list"];

    /// <inheritdoc cref="AnalyticsHeroRankList.Request"/>
    public static void Request(int sort, int v1, int v2, int kind, Action<AnalyticsHeroLineUpRankList>? callback) =>
        Ask(new { sort, v1, v2, kind }, callback);

    public sealed record Row(int seq, string line_up, int vote, int use_rate, int win_rate, string chain_attack);
}
