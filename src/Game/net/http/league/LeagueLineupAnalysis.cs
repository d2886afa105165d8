namespace Fablemarch.Game.Net.Http;

/// <summary>Buys details about the heroes of an opponent.</summary>
public sealed class LeagueLineupAnalysis : HttpHandler
{
    public const int C_GOLD = 1000;

    public HeroInfo[] hero_info { get; set; } = [];

    public int c_gold { get; set; }

    public static void Request(string nickname, Action<LeagueLineupAnalysis>? callback) => Ask(new { nickname }, callback);

    /// <summary>Stores the paid analysis, so that the player finds it later even if the view was closed.</summary>
    public override void Succeed()
    {
        if (hero_info.Length == LineupManager.MEMBEM_MAX) RecordManager.Instance.SetAnalysis(Sent["nickname"], hero_info);
    }
}
