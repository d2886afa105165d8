namespace Fablemarch.Battle;

/// <summary>
/// Stage setup for a battle against a lineup that once won a world stage. Takes place in one section of that stage, in
/// the evening.
/// </summary>
public sealed class TombstoneSettingManager : LeagueSettingManager
{
    /// <summary>Distance between two rows or columns of a lineup.</summary>
    const float CellSize = 1.3f;

    protected override HeroData?[] Foes => LineupManager.Instance.tombstoneEnemyLineup;

    public override void Init(MapSettingManager manager)
    {
        base.Init(manager);
        manager.StartSection = TombstonePlayController.GetStartSection;
        if (manager.Loop.Scenes.Current.GetBelow<StageSectionStreamer>() is { } road) road.Hour = GetMapFileName();
    }

    public override string GetMapFileName() => "tombstone";

    public override void AddPlayController(SceneObject parent) =>
        parent.Add<TombstonePlayController>().SetStartSection();

    /// <summary>Does nothing, because the title bar shows no players' names in this mode.</summary>
    protected override void Prepare() { }

    protected override Vector3 PlaceOf(float ahead, float aside) => new(-CellSize * aside, 0, CellSize * ahead);
}
