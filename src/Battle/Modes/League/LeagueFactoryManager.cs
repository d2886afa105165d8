namespace Fablemarch.Battle;

/// <summary>Factory for a battle between two lineups.</summary>
public class LeagueFactoryManager : FactoryManager
{
    /// <summary>Always true: each death is shown, on both sides.</summary>
    public override bool HasDeathBanner(StageAnimationHandler dying) => true;

    protected override CameraManager AddCamera(SceneObject cameras) => cameras.Add<LeagueCameraManager>();

    protected override ISettingManager CreateStageSetup() => new LeagueSettingManager();

    protected override StageHeroManager AddHeroes(SceneObject parent) => parent.Add<LeagueHeroManager>();

    protected override void SetClock(GameTimeManager clock)
    {
        base.SetClock(clock);
        clock.IsHeld = static () => BattleContext.Field.stageEvent.OrNull()?.IsBeforeMatch == true;
    }
}
