namespace Fablemarch.Lobby;

/// <summary>Something that may be taken apart, and how much of it lies on the cloth.</summary>
public sealed class SelectedStack(int id, int rank, int count)
{
    public int Id => id;

    public int Rank => rank;

    /// <summary>How many the player has.</summary>
    public int Count => count;

    public int Chosen { get; set; }
}
