/*
 * Adds two things to the battle against the colossal: slow death is played for a super monster
 * alone, and a supply box comes whenever the clock's timer says it is due.
 */
namespace Fablemarch.Game;

public sealed class SummonFactoryManager : BattleFactory<SummonCameraManager, SummonSettingManager>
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
        // Made once, so each tick hands over the same delegate.
        Action<bool> bringSupplies = isDue =>
        {
            if (isDue) SettingManager.CreateSupplyBox();
        };
        clock.UpdateTimeEvent += () => clock.CheckTimer(SupplyPause, bringSupplies);
    }
}
