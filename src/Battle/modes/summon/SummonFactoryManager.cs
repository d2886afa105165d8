namespace Fablemarch.Battle;

public class SummonFactoryManager : FactoryManager
{
    /// <summary>Seconds between the appearances of two supply boxes, which contain buffs.</summary>
    const float SupplyBoxInterval = 60;

    /// <summary>Shows only the death of the super monster in slow motion.</summary>
    public override void PlaySlowDeath(StageAnimationHandler dying, HeroData? attacker)
    {
        if (dying.IsSuperMonster()) PlaySlowDeathWithBanner(dying, attacker);
    }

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
