namespace Fablemarch.Game;

/// <summary>A lineup that the player wants, and who waits for the answer.</summary>
sealed class LineupWish
{
    public LineupInfo Lineup { get; set; } = new();

    public bool IsSent { get; set; }

    public Action? Succeeded { get; set; }

    public Action? Failed { get; set; }

    public bool IsAbout(int kind, int slot) => Lineup.kind == kind && Lineup.slot == slot;
}
