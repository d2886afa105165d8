namespace Fablemarch.Game.Net.Http;

/// <summary>Banner and lineup of a player in a ranking.</summary>
public abstract class RewardBannerHandler : HttpHandler
{
    public string banner { get; set; } = "";

    /// <summary>Ids of the five heroes, separated by commas.</summary>
    public string line_up { get; set; } = "";

    /// <summary>Ids of their skins in the same order, separated by commas. Empty for the usual skins.</summary>
    public string line_up_skin { get; set; } = "";

    public long point { get; set; }

    public override bool MayGetLost => true;

    protected override string[] Needed => ["line_up"];
}
