namespace Fablemarch.Game;

/// <summary>The place of the colossal: its weather, its own ground, and the heroes far enough apart for what it does.</summary>
public class SummonSettingManager : StageSettingManager
{
    /// <summary>How far apart the heroes stand.</summary>
    protected virtual float CellSize => 4;

    static Colossal Colossal => GameMaster.Instance.Next.Colossal!;

    public override void Init(MapSettingManager manager)
    {
        base.Init(manager);
        var script = SummonScript.GET(Colossal.Unit)!;
        Battle.Field.enviromentmanager.SetEnvValue((int)script.envKind, WeatherOf(script));
        Battle.Field.enviromentmanager.SetEnvironmentEffectPosition(-10.4f, 7.9f);
        ArenaGround.Show(manager.Loop, script.Ground);
    }

    public override string GetMapFileName() => $"war_summon-{Colossal.Script.template}";

    public override void AddPlayController(SceneObject parent) => parent.Add<WarIslandPlayController>();

    protected override void Placed(SceneObject unit)
    {
        if (unit.Get<StageUnitStatus>()!.getUnit().kind == Unit.KIND.SUPERMONSTER) ((SummonCameraManager)Battle.Camera).supermonsterColl = unit.Get<Collider>();
    }

    /// <summary>How strong its weather is.</summary>
    protected virtual float WeatherOf(SummonScript script) => script.envValue;

    protected override int RankOf(int unit, int wave) => Colossal.UnitRank;

    protected override Vector3 PlaceOf(float ahead, float aside) => new(-CellSize * ahead, 0, -CellSize * aside);
}
