namespace Fablemarch.Game.Net.Http;

/// <summary>The review with the most votes.</summary>
public abstract class TopReview : HttpHandler
{
    /// <summary>Empty if there is no review.</summary>
    public string nickname { get; set; } = "";

    public string msg { get; set; } = "";

    public override bool MayGetLost => true;
}
