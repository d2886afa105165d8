namespace Fablemarch.Lobby;

/// <summary>Stack of equal things, such as copies of a mod, with the number that the player has selected.</summary>
public sealed class SelectedStack(int id, int rank, int count)
{
    public int Id => id;

    public int Rank => rank;

    /// <summary>Number that the player owns.</summary>
    public int Count => count;

    public int Chosen { get; set; }
}
