namespace Fablemarch.Balance;

/// <summary>What came of a battle.</summary>
/// <param name="Result">Null when it came to no end.</param>
/// <param name="Reached">The last round held on the bridge, or the share of a colossal's core that is gone.</param>
/// <param name="Took">In seconds, with the loading and all rounds.</param>
sealed record Outcome(BattleResult? Result, Progress Progress, IReadOnlyList<string> Faults, float Reached = 0, double Took = 0);
