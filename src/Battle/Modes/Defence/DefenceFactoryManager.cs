namespace Fablemarch.Battle;

public class DefenceFactoryManager : FactoryManager
{
    /// <summary>Always false, because too many units die in a defence to show each death in slow motion.</summary>
    public override bool HasDeathBanner(StageAnimationHandler dying) => false;

    /// <summary>Shows the last blow of a round in slow motion.</summary>
    public override void PlaySlowDeath(StageAnimationHandler dying, HeroData? attacker)
    {
        const float Duration = 0.035f; // Seconds of game time. In real time, it lasts longer.
        if (dying.aihandler.IsRedTeam() && BattleContext.Controller is { IsLastFallShown: true })
            BattleContext.Clock.playSlowCamera(Duration);
    }

    protected override CameraManager AddCamera(SceneObject cameras) => cameras.Add<DefenceCameraManager>();

    protected override ISettingManager CreateStageSetup() => new DefenceSettingManager();

    protected override void SetClock(GameTimeManager clock)
    {
        ResourceManager.SetDefencePopup();
        clock.IsHeld = static () => DefenceManager.Instance.IsTimeHeld;
        clock.UpdateTimeEvent += clock.UpdateTimeforDefence;
        clock.UpdateTimeEvent += clock.UpdateTimeforDefenceRound;
        clock.SetTimeLimit(0);
        clock.SetRoundTimeLimit(DefencePlayController.RoundSeconds);
    }
}
