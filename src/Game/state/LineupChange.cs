namespace Fablemarch.Game;

/// <summary>Change of a lineup or of the selected lineup slot that the server has not confirmed yet, with its callbacks.</summary>
sealed class LineupChange
{
    public LineupInfo Lineup { get; set; } = new();

    /// <summary>Whether the change only selects a slot and leaves its lineup as it is.</summary>
    public bool IsChoice { get; init; }

    public bool IsSent { get; set; }

    public Action? Succeeded { get; set; }

    public Action? Failed { get; set; }

    /// <summary>Whether a newer change replaces this one.</summary>
    public bool IsAbout(LineupInfo lineup, bool isChoice) => Lineup.kind == lineup.kind && IsChoice == isChoice && (isChoice || Lineup.slot == lineup.slot);
}
