namespace Fablemarch.Game.Net.Http;

/// <summary>All about the heroes of a rival, for gold.</summary>
public sealed class LeagueLineupAnalysis : HttpHandler
{
    public const int C_GOLD = 1000;

    public HeroInfo[] hero_info { get; set; } = [];

    public int c_gold { get; set; }

    public static void Request(string nickname, Action<LeagueLineupAnalysis>? callback) => Ask(new { nickname }, callback);

    /// <summary>It is paid for: whoever has gone on meanwhile finds it later.</summary>
    public override void Succeed()
    {
        if (hero_info.Length == LineupManager.MEMBEM_MAX) RecordManager.Instance.SetAnalysis(Sent["nickname"], hero_info);
    }
}
