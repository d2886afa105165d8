namespace Fablemarch.Rules;

/// <summary>One thing that a lesson or a research asks for.</summary>
/// <param name="Column">Where its row says so.</param>
public sealed record Requirement(string Column, int Least, Func<IPlayerInventory, IPlayerRecords, int> Count)
{
    public bool IsMet(IPlayerInventory has, IPlayerRecords done) => Count(has, done) >= Least;
}
