namespace Fablemarch.Game.Net.Http;

/// <summary>Base class of requests for the review with the most votes.</summary>
public abstract class TopReview : BackgroundRequest
{
    /// <summary>Nickname of the review's writer; empty if there is no review.</summary>
    public string nickname { get; set; } = "";

    public string msg { get; set; } = "";
}
