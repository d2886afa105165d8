namespace Fablemarch.Game.Net.Http;

/// <summary>With whom somebody has come so far.</summary>
public abstract class RewardBannerHandler : HttpHandler
{
    public string banner { get; set; } = "";

    /// <summary>Five units with ',' between them.</summary>
    public string line_up { get; set; } = "";

    /// <summary>What they wear, in the same order; none for what they always do.</summary>
    public string line_up_skin { get; set; } = "";

    public long point { get; set; }

    public override bool MayGetLost => true;

    protected override string[] Needed => ["line_up"];
}
