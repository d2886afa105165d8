namespace Fablemarch.Game.Net.Http;

/// <summary>Who is taken along where, and what comes of it.</summary>
public sealed class AnalyticsHeroRankList : HttpHandler
{
    public Row[] list { get; set; } = [];

    public override bool MayGetLost => true;

    protected override string[] Needed => ["list"];

    /// <param name="sort">0 votes, 1 how often, 2 how often they win, 3 damage dealt, 4 taken.</param>
    /// <param name="v1">The place within the mode.</param>
    /// <param name="v2">How hard it is there.</param>
    /// <param name="kind">The mode, from 1.</param>
    public static void Request(int sort, int v1, int v2, int kind, Action<AnalyticsHeroRankList>? callback) => Ask(new { sort, v1, v2, kind }, callback);

    public sealed record Row(int seq, int hero_id, int vote, int use_rate, int win_rate, int give_damage, int get_damage);
}
