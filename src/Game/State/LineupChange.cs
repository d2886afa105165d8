namespace Fablemarch.Game;

/// <summary>
/// A change that the server has not confirmed yet: to a lineup, or to the selection of a lineup slot. It includes the
/// callbacks.
/// </summary>
sealed class LineupChange
{
    public LineupInfo Lineup { get; set; } = new();

    /// <summary>Whether the change only selects a slot and leaves the lineup in it unchanged.</summary>
    public bool IsChoice { get; init; }

    public bool IsSent { get; set; }

    public Action? Succeeded { get; set; }

    public Action? Failed { get; set; }

    /// <summary>
    /// Whether this change concerns the same lineup or selection as a newer one, which then replaces it.
    /// </summary>
    public bool IsAbout(LineupInfo lineup, bool isChoice) =>
        Lineup.kind == lineup.kind && IsChoice == isChoice && (isChoice || Lineup.slot == lineup.slot);
}
