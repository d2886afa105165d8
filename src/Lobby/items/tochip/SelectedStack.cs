namespace Fablemarch.Lobby;

/// <summary>A stack of equal things, and how many of them the player has chosen.</summary>
public sealed class SelectedStack(int id, int rank, int count)
{
    public int Id => id;

    public int Rank => rank;

    /// <summary>Number that the player owns.</summary>
    public int Count => count;

    public int Chosen { get; set; }
}
