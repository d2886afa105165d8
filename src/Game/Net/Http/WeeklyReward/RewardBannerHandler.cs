namespace Fablemarch.Game.Net.Http;

/// <summary>Base class of requests for the banner and lineup of a player in a ranking.</summary>
public abstract class RewardBannerHandler : BackgroundRequest
{
    public string banner { get; set; } = "";

    /// <summary>Unit ids of the five heroes in the player's lineup, separated by commas.</summary>
    public string line_up { get; set; } = "";

    /// <summary>
    /// Skin ids of the heroes in the same order, separated by commas; empty if all wear their default skins.
    /// </summary>
    public string line_up_skin { get; set; } = "";

    public long point { get; set; }

    protected override string[] Needed => ["line_up"];
}
