namespace Fablemarch.Battle;

/// <summary>
/// Data of a battle's super monster (giant boss made of parts): unit ID, rank of difficulty, and health of its core and
/// parts at the start of the battle.
/// </summary>
/// <param name="Unit">Unit of its core, also the ID of its <see cref="SummonScript"/>.</param>
/// <param name="Rank">From 1 for E to 6 for S.</param>
/// <param name="Health">Health of the core, then of each part. Empty if nothing is damaged.</param>
public sealed record SummonTarget(int Unit, int Rank, IReadOnlyList<int> Health)
{
    public StageUnitScript Script =>
        StageUnitScript.GET(Unit) ?? throw new InvalidOperationException($"There is no unit {Unit}.");

    /// <summary>
    /// Rank of all enemies as units, which determines their strength. Depends on the rank of difficulty.
    /// </summary>
    public int UnitRank { get; init; } = StageUnitScript.GetSuperMonsterRank(Rank);

    /// <summary>Whether the part was destroyed before this battle.</summary>
    public bool HasLost(int part) => Health.Count > 0 && Health.ElementAtOrDefault(part + 1) < 1;

    /// <summary>Whether the super monster is weak against the hero, because of the hero's race or weapon.</summary>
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
