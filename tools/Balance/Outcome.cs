namespace Fablemarch.Balance;

/// <summary>The outcome of a battle.</summary>
/// <param name="Result">Null if the battle came to no end.</param>
/// <param name="Reached">For a defence the last round that was held, for a summon the share of the monster's core that
/// is gone.</param>
/// <param name="Took">Seconds with loading and all rounds.</param>
/// <param name="Points">Points for the rankings. For a defence, those after the last round that was held.</param>
sealed record Outcome(BattleResult? Result, Progress Progress, IReadOnlyList<string> Faults, float Reached = 0,
    double Took = 0, int Points = 0);
