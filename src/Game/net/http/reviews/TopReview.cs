namespace Fablemarch.Game.Net.Http;

/// <summary>The note that others like best.</summary>
public abstract class TopReview : HttpHandler
{
    /// <summary>Empty when nobody has written yet.</summary>
    public string nickname { get; set; } = "";

    public string msg { get; set; } = "";

    public override bool MayGetLost => true;
}
