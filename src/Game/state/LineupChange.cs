namespace Fablemarch.Game;

/// <summary>A lineup that the player wants, or the slot that he wants to use, and who waits for the answer.</summary>
sealed class LineupChange
{
    public LineupInfo Lineup { get; set; } = new();

    /// <summary>It chooses the slot and leaves its lineup as it is.</summary>
    public bool IsChoice { get; init; }

    public bool IsSent { get; set; }

    public Action? Succeeded { get; set; }

    public Action? Failed { get; set; }

    /// <summary>Whether the newer of the two answers for both.</summary>
    public bool IsAbout(LineupInfo lineup, bool isChoice) => Lineup.kind == lineup.kind && IsChoice == isChoice && (isChoice || Lineup.slot == lineup.slot);
}
