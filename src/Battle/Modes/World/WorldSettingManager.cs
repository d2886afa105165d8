namespace Fablemarch.Battle;

/// <summary>Stage setup for a sub-stage or challenge of a world stage. Only challenges have weather.</summary>
public class WorldSettingManager : ISettingManager
{
    const float CellSize = 1.3f; // Distance between two rows or columns of a lineup, in metres.

    /// <summary>Name of the lighting in which the ground of a challenge is drawn.</summary>
    const string Night = "night";

    static GameMaster Master => GameMaster.Instance;

    public override void Init(MapSettingManager manager)
    {
        base.Init(manager);
        var stage = Master.IsChallenge ? Master.GetSelectedStageData() : null;
        if (stage != null && manager.Loop.Scenes.Current.GetBelow<StageSectionStreamer>() is { } road)
            road.Hour = Night;
        int step = Master.SelectedStageNow - 1;
        BattleContext.Field.enviromentmanager.SetEnvValue((int)(stage?.Env ?? StageDataScript.ENV.NONE),
            stage != null && step >= 0 && step < stage.EnvValue.Count ? stage.EnvValue[step] : 1);
    }

    public override string GetMapFileName() =>
        $"{Master.SelectedStageID}-{(Master.IsChallenge ? "challenge_" : "")}{Master.SelectedStageNow}";

    public override void AddPlayController(SceneObject parent) => parent.Add<StagePlayController>().SetStartSection();

    public override Quaternion GetHeroRotation() => Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI / 2);

    protected override void Prepare()
    {
        foreach (var actors in StageEventScript.FindHeros(Master.SelectedStageID, Master.SelectedStageNow))
            BattleContext.Field.stageEvent?.PreloadingHero(actors);
    }

    protected override int RankOf(int unit, int wave) =>
        Master.IsChallenge
            ? StageUnitScript.GetChallengeRank(Master.SelectedStageNow)
            : StageUnitScript.GET(unit)?.hero_level ?? 0;

    protected override Vector3 PlaceOf(float ahead, float aside) => new(-CellSize * aside, 0, CellSize * ahead);
}
