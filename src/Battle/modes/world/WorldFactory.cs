namespace Fablemarch.Battle;

/// <summary>A way through a place, section by section.</summary>
public abstract class WorldFactory<TSetUp> : BattleFactory<WorldCameraManager, TSetUp> where TSetUp : ISettingManager, new()
{
    /// <summary>For a boss, and for the last of a team.</summary>
    public override void PlaySlowDeath(StageAnimationHandler dying, HeroData? attacker)
    {
        if (dying.Object.Get<StageUnitStatus>()!.getUnit().kind == Unit.KIND.BOSS) Mourn(dying, attacker);
        else if (dying.checkTeamDeath()) dying.DeathHandling.SlowTime();
    }
}
