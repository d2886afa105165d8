namespace Fablemarch.Battle;

/// <summary>Properties of a unit's table row that depend on the battle.</summary>
static class UnitScriptsInBattle
{
    /// <summary>Entrance that the unit always has, whatever the map says.</summary>
    public static MobAppearDirection.DIRECTION_KIND GetSpecialMoveDirection(this StageUnitScript unit) =>
        unit.template is "amazonh" or "amazonb" ? MobAppearDirection.DIRECTION_KIND.VINE : MobAppearDirection.DIRECTION_KIND.NONE;

    public static float GetSize(this StageUnitScript unit) =>
        unit.GetSize(BattleMode.Current.IsSummon ? GameMaster.Instance.SelectedBattle.SummonTarget?.Rank : null);
}
