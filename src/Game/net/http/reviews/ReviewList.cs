namespace Fablemarch.Game.Net.Http;

/// <summary>A page of reviews.</summary>
public abstract class ReviewList<T> : HttpHandler where T : Review
{
    public T[] list { get; set; } = [];

    /// <summary>The player's own review, which isn't in the list.</summary>
    public T? mine { get; set; }

    public override bool MayGetLost => true;

    protected override string[] Needed => ["list"];
}
