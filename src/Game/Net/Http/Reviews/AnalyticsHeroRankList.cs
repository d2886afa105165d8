namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request for statistics of heroes in a battle mode: how often they are used and how often they win.
/// </summary>
public sealed class AnalyticsHeroRankList : BackgroundRequest
{
    public Row[] list { get; set; } = [];

    protected override string[] Needed => ["list"];

    /// <param name="sort">0 by votes, 1 by use, 2 by victories, 3 by damage dealt, 4 by damage taken.</param>
    /// <param name="v1">Place within the battle mode, such as a stage.</param>
    /// <param name="v2">Difficulty of that place.</param>
    /// <param name="kind">Battle mode, from 1.</param>
    public static void Request(int sort, int v1, int v2, int kind, Action<AnalyticsHeroRankList>? callback) =>
        Ask(new { sort, v1, v2, kind }, callback);

    public sealed record Row(int seq, int hero_id, int vote, int use_rate, int win_rate, int give_damage,
        int get_damage);
}
