namespace Fablemarch.Balance;

/// <summary>What came of a battle.</summary>
/// <param name="Result">Null when it came to no end.</param>
sealed record Outcome(BattleResult? Result, Progress Progress, IReadOnlyList<string> Faults);
