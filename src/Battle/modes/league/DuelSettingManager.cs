namespace Fablemarch.Battle;

/// <summary>The place of two lineups: nobody else stands there but what the map brings.</summary>
public abstract class DuelSettingManager : StageSettingManager
{
    /// <summary>Each side sees its own lineup as it was set out.</summary>
    public override Vector3 GetHeroPosition(int cell, bool isBlue, bool isCorrection) =>
        base.GetHeroPosition(cell, isBlue, isCorrection: false) * (isBlue ? 1 : -1);

    protected override int RankOf(int unit, int wave) => StageUnitScript.GET(unit)?.hero_level ?? 0;
}
