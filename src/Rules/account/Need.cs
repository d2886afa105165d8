namespace Fablemarch.Rules;

/// <summary>One thing that a lesson or a research asks for.</summary>
/// <param name="Column">Where its row says so.</param>
public sealed record Need(string Column, int Least, Func<IBelongings, IDeeds, int> Count)
{
    public bool IsMet(IBelongings has, IDeeds done) => Count(has, done) >= Least;
}
