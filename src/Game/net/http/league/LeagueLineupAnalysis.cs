namespace Fablemarch.Game.Net.Http;

/// <summary>All about the heroes of a rival, for gold.</summary>
public sealed class LeagueLineupAnalysis : HttpHandler
{
    public const int C_GOLD = 1000;

    public HeroInfo[] hero_info { get; set; } = [];

    public int c_gold { get; set; }

    public static void Request(string nickname, Action<LeagueLineupAnalysis>? callback) => Ask(new { nickname }, callback);
}
