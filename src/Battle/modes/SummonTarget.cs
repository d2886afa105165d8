namespace Fablemarch.Battle;

/// <summary>The giant of this battle. Whoever starts the battle says which; it stays as it was then, however the fight goes.</summary>
/// <param name="Unit">The row of its core, and of its <see cref="SummonScript"/>.</param>
/// <param name="Rank">From 1 for E to 6 for S.</param>
/// <param name="Health">What the core has left, then each part; empty for one that is whole.</param>
public sealed record SummonTarget(int Unit, int Rank, IReadOnlyList<int> Health)
{
    public StageUnitScript Script => StageUnitScript.GET(Unit) ?? throw new InvalidOperationException($"There is no unit {Unit}.");

    /// <summary>The rank of everybody in its battle.</summary>
    public int UnitRank { get; init; } = StageUnitScript.GetSuperMonsterRank(Rank);

    /// <summary>Whether that part was gone before this battle.</summary>
    public bool HasLost(int part) => Health.Count > 0 && Health.ElementAtOrDefault(part + 1) < 1;

    /// <summary>Each has those whom it fears: a race, or who brings a weapon of his own.</summary>
    public bool Fears(StageUnitScript hero) => Unit switch
    {
        9400 => hero.race == Game.Unit.RACE.HISTORY,
        9410 => hero.race == Game.Unit.RACE.MYTHOLOGY,
        9420 => hero.race == Game.Unit.RACE.LITERATURE,
        9430 => hero.GetItemKindScript()?.ID > 9,
        9440 => hero.GetItemKindScript()?.ID < 10,
        _ => false,
    };
}
