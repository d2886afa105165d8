namespace Fablemarch.Battle;

public class SummonFactoryManager : FactoryManager
{
    /// <summary>Seconds between the appearances of two supply boxes, which contain buffs.</summary>
    const float SupplyBoxInterval = 60;

    /// <summary>Whether the unit is the super monster.</summary>
    public override bool HasDeathBanner(StageAnimationHandler dying) => dying.IsSuperMonster();

    protected override CameraManager AddCamera(SceneObject cameras) => cameras.Add<SummonCameraManager>();

    protected override ISettingManager CreateStageSetup() => new SummonSettingManager();

    protected override void SetClock(GameTimeManager clock)
    {
        base.SetClock(clock);
        Action<bool> bringSupplies = isDue =>
        {
            if (isDue) SettingManager.CreateSupplyBox();
        };
        clock.UpdateTimeEvent += () => clock.CheckTimer(SupplyBoxInterval, bringSupplies);
    }
}
