namespace Fablemarch.Game.Net.Http;

/// <summary>Base class of requests for a page of reviews.</summary>
public abstract class ReviewList<T> : BackgroundRequest where T : Review
{
    public T[] list { get; set; } = [];

    /// <summary>The current player's own review, which the list doesn't contain; null for none.</summary>
    public T? mine { get; set; }

    protected override string[] Needed => ["list"];
}
