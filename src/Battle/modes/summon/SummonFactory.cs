/*
 * Builds battles against a colossal, in which only a super monster's death is mourned and the
 * battle clock drives the supply boxes.
 */
namespace Fablemarch.Battle;

/// <summary>Against a colossal.</summary>
public abstract class SummonFactory<TSetUp> : BattleFactory<SummonCameraManager, TSetUp> where TSetUp : ISettingManager, new()
{
    /// <summary>Seconds between two boxes of supplies.</summary>
    const float SupplyPause = 60;

    /// <summary>Only for the colossal itself.</summary>
    public override void PlaySlowDeath(StageAnimationHandler dying, HeroData? attacker)
    {
        if (dying.IsSuperMonster()) Mourn(dying, attacker);
    }

    protected override void SetClock(GameTimeManager clock)
    {
        base.SetClock(clock);
        // Made once, outside the handler, so that each CheckTimer call gets the same delegate.
        Action<bool> bringSupplies = isDue =>
        {
            if (isDue) SettingManager.CreateSupplyBox();
        };
        clock.UpdateTimeEvent += () => clock.CheckTimer(SupplyPause, bringSupplies);
    }
}
