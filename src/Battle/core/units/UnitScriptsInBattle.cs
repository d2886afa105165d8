namespace Fablemarch.Battle;

/// <summary>What of a unit's row depends on the battle.</summary>
static class UnitScriptsInBattle
{
    /// <summary>How it enters by nature, whatever its stage says.</summary>
    public static MobAppearDirection.DIRECTION_KIND GetSpecialMoveDirection(this StageUnitScript unit) =>
        unit.template is "amazonh" or "amazonb" ? MobAppearDirection.DIRECTION_KIND.VINE : MobAppearDirection.DIRECTION_KIND.NONE;

    public static float GetSize(this StageUnitScript unit) =>
        unit.GetSize(BattleMode.Current.IsSummon ? GameMaster.Instance.SelectedBattle.SummonTarget?.Rank : null);
}
