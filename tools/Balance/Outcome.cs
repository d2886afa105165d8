namespace Fablemarch.Balance;

/// <summary>The outcome of a battle.</summary>
/// <param name="Result">Null if the battle came to no end.</param>
/// <param name="Reached">For a defence the last round that was held, for a summon the share of the monster's core that
/// is gone.</param>
/// <param name="Took">Seconds with loading and all rounds.</param>
/// <param name="Points">Points for the rankings. For a defence, those after the last round that was held.</param>
sealed record Outcome(BattleResult? Result, Progress Progress, IReadOnlyList<string> Faults, float Reached = 0,
    double Took = 0, int Points = 0)
{
    /// <summary>Points after each round of a defence in their order, also after the last one, which was lost.</summary>
    public IReadOnlyList<int> RoundPoints { get; init; } = [];

    /// <summary>The results that the game would report: one for each round of a defence, otherwise one.</summary>
    public IReadOnlyList<ReportedResult> Reports { get; init; } = [];

    /// <summary>Health that is left of a colossal's core and of each part.</summary>
    public int[] Left { get; init; } = [];

    /// <summary>Returns how many parts a colossal has lost in a battle.</summary>
    /// <param name="before">Health of its core and parts at the beginning. <paramref name="after"/> is what is
    /// left.</param>
    public static int CountLostParts(int[] before, int[] after) =>
        Enumerable.Range(1, after.Length - 1).Count(i => before[i] > 0 && after[i] == 0);
}

/// <summary>A result that the game would report to the server.</summary>
/// <param name="LogSeconds">Length of the battle by its log.</param>
/// <param name="Seconds">Real seconds since the battle was loaded.</param>
/// <param name="Impossibility">Why the server would refuse it; null if it would not.</param>
sealed record ReportedResult(bool IsWon, int LogSeconds, double Seconds, string? Impossibility);
