namespace Fablemarch.Battle;

/// <summary>One section of the tale in which the old march won, at dusk, with the stones behind it.</summary>
public sealed class TombstoneSettingManager : DuelSettingManager
{
    const float Cell = 1.3f;

    protected override HeroData?[] Foes => LineupManager.Instance.tombstoneEnemyLineup;

    public override void Init(MapSettingManager manager)
    {
        base.Init(manager);
        manager.StartSection = TombstonePlayController.GetStartSection;
        if (manager.Loop.Scenes.Current.GetBelow<StageSectionStreamer>() is { } road) road.Hour = GetMapFileName();
    }

    public override string GetMapFileName() => "tombstone";

    public override void AddPlayController(SceneObject parent) => parent.Add<TombstonePlayController>().SetStartSection();

    /// <summary>They march up from left and right.</summary>
    public override Quaternion GetHeroRotation() => Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI / 2);

    protected override Vector3 PlaceOf(float ahead, float aside) => new(-Cell * aside, 0, Cell * ahead);
}
