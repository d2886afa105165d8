namespace Fablemarch.Battle;

/// <summary>A place that is held, wave after wave.</summary>
public abstract class DefenceFactory<TSetUp> : BattleFactory<DefenceCameraManager, TSetUp> where TSetUp : ISettingManager, new()
{
    /// <summary>Too many fall for anybody to be mourned.</summary>
    public override void PlaySlowDeath(StageAnimationHandler dying, HeroData? attacker) { }

    protected override void SetClock(GameTimeManager clock)
    {
        ResourceManager.SetDefencePopup();
        clock.IsDefenceTimeHeld = static () => DefenceManager.Instance.IsTimeHeld;
        clock.UpdateTimeEvent += clock.UpdateTimeforDefence;
        clock.UpdateTimeEvent += clock.UpdateTimeforDefenceRound;
        clock.SetTimeLimit(0);
        clock.SetRoundTimeLimit(DefencePlayController.RoundTime);
    }
}
