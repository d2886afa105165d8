namespace Fablemarch.Game.Net.Http;

/// <summary>With whom others take this hero along, and how well that goes.</summary>
public sealed class AnalyticsPopularHeroLineUp : HttpHandler
{
    /// <summary>Five ids with ',' between them; empty when there is no such lineup.</summary>
    public string line_up { get; set; } = "";

    /// <summary>The kind of battle in which he wins most.</summary>
    public int recommend_kind { get; set; }

    /// <summary>His place among the heroes who are taken along most; 0 when nobody takes him.</summary>
    public int use_rank { get; set; }

    /// <summary>In percent.</summary>
    public int win_rate { get; set; }

    public override bool MayGetLost => true;

    protected override string[] Needed => ["use_rank"];

    public static void Request(int kind, int hero_id, Action<AnalyticsPopularHeroLineUp>? callback) => Ask(new { kind, hero_id }, callback);
}
