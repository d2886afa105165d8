namespace Fablemarch.Game.Net.Http;

/// <summary>The lineup in which other players use a hero most, and its success.</summary>
public sealed class AnalyticsPopularHeroLineUp : HttpHandler
{
    /// <summary>Five ids, separated by commas. Empty if there is no such lineup.</summary>
    public string line_up { get; set; } = "";

    /// <summary>The kind of battle in which the hero wins most.</summary>
    public int recommend_kind { get; set; }

    /// <summary>Place among the most used heroes. 0 if nobody uses the hero.</summary>
    public int use_rank { get; set; }

    /// <summary>Won battles in percent.</summary>
    public int win_rate { get; set; }

    public override bool MayGetLost => true;

    protected override string[] Needed => ["use_rank"];

    public static void Request(int kind, int hero_id, Action<AnalyticsPopularHeroLineUp>? callback) => Ask(new { kind, hero_id }, callback);
}
