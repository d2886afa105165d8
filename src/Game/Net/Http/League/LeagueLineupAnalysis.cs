namespace Fablemarch.Game.Net.Http;

/// <summary>Request that buys details about the heroes in an opponent's league lineup.</summary>
public sealed class LeagueLineupAnalysis : BackgroundRequest
{
    public const int C_GOLD = 1000; // Price in gold for seeing the details of an opponent's lineup.

    public HeroInfo[] hero_info { get; set; } = [];

    public int c_gold { get; set; }

    public static void Request(string nickname, Action<LeagueLineupAnalysis>? callback) =>
        Ask(new { nickname }, callback);

    /// <summary>Saves the bought details on the device, so that the player can see them later.</summary>
    public override void Succeed()
    {
        if (hero_info.Length == LineupManager.MEMBEM_MAX)
            RecordManager.Instance.SetAnalysis(Sent["nickname"], hero_info);
    }
}
