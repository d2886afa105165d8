namespace Fablemarch.Battle;

/// <summary>Extension methods for a unit's table row, for values that only the battle needs.</summary>
static class UnitScriptsInBattle
{
    /// <summary>Returns the kind of entrance that this unit always uses, regardless of the map.</summary>
    public static MobAppearDirection.DIRECTION_KIND GetSpecialMoveDirection(this StageUnitScript unit) =>
        unit.template is "amazonh" or "amazonb"
            ? MobAppearDirection.DIRECTION_KIND.VINE
            : MobAppearDirection.DIRECTION_KIND.NONE;

    public static float GetSize(this StageUnitScript unit) =>
        unit.GetSize(BattleMode.Current.IsSummon ? GameMaster.Instance.SelectedBattle.SummonTarget?.Rank : null);
}
