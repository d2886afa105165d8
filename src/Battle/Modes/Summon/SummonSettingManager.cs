namespace Fablemarch.Battle;

/// <summary>Stage setup for a battle against a super monster: its arena, weather and ground.</summary>
public class SummonSettingManager : ISettingManager
{
    /// <summary>Distance between two neighbouring heroes in the formation.</summary>
    protected virtual float CellSize => 4;

    static SummonTarget Target => GameMaster.Instance.SelectedBattle.SummonTarget!;

    public override void Init(MapSettingManager manager)
    {
        base.Init(manager);
        var script = SummonScript.GET(Target.Unit)!;
        BattleContext.Field.enviromentmanager.SetEnvValue((int)script.envKind, WeatherOf(script));
        BattleContext.Field.enviromentmanager.SetEnvironmentEffectPosition(-10.4f, 7.9f);
        ArenaGround.Show(manager.Loop, script.Ground);
    }

    public override string GetMapFileName() => $"war_summon-{Target.Script.template}";

    public override void AddPlayController(SceneObject parent) => parent.Add<WarIslandPlayController>();

    protected override void Placed(SceneObject unit)
    {
        if (unit.Get<StageUnitStatus>()!.getUnit().kind == Unit.KIND.SUPERMONSTER)
            ((SummonCameraManager)BattleContext.Camera).supermonsterColl = unit.Get<Collider>();
    }

    /// <summary>
    /// Returns the factor by which the weather weakens heroes in the battle against this super monster. 1 changes
    /// nothing.
    /// </summary>
    protected virtual float WeatherOf(SummonScript script) => script.envValue;

    protected override int RankOf(int unit, int wave) => Target.UnitRank;

    protected override Vector3 PlaceOf(float ahead, float aside) => new(-CellSize * ahead, 0, -CellSize * aside);
}
