namespace Fablemarch.Rules;

/// <summary>One condition of a lesson or a research: a count that the player must reach.</summary>
/// <param name="Column">The column of the table that contains the condition.</param>
public sealed record Requirement(string Column, int Least, Func<IPlayerInventory, IPlayerRecords, int> Count)
{
    public bool IsMet(IPlayerInventory has, IPlayerRecords done) => Count(has, done) >= Least;
}
