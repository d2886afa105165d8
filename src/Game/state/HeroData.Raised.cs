namespace Fablemarch.Game;

public sealed partial class HeroData
{
    /// <summary>The player has raised somebody, with the rank and craft from before.</summary>
    public static event Action<HeroData, int, int> Raised = delegate { };

    internal void Raise(int rank, int tech)
    {
        var before = (Rank, Tech);
        (Rank, Tech) = (rank, tech);
        if (before != (rank, tech)) Raised(this, before.Rank, before.Tech);
    }
}
