namespace Fablemarch.Battle;

public class DefenceFactoryManager : FactoryManager
{
    /// <summary>Always false, because too many units die in a defence to show each death in slow motion.</summary>
    public override bool HasDeathBanner(StageAnimationHandler dying) => false;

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
