namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request for the lineup with a given hero that has the highest share of victories in a battle mode.
/// </summary>
public sealed class AnalyticsPopularHeroLineUp : BackgroundRequest
{
    /// <summary>
    /// Unit ids of the five heroes in the lineup, separated by commas; empty if no lineup contains the hero.
    /// </summary>
    public string line_up { get; set; } = "";

    /// <summary>
    /// Battle mode in which lineups with the hero have the highest share of victories, as a number of
    /// LineupManager.KIND.
    /// </summary>
    public int recommend_kind { get; set; }

    /// <summary>Place of the hero in the ranking of the most used heroes; 0 if nobody uses the hero.</summary>
    public int use_rank { get; set; }

    /// <summary>Share of its battles that the lineup has won in the requested battle mode, in percent.</summary>
    public int win_rate { get; set; }

    protected override string[] Needed => ["use_rank"];

    public static void Request(int kind, int hero_id, Action<AnalyticsPopularHeroLineUp>? callback) =>
        Ask(new { kind, hero_id }, callback);
}
