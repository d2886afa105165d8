namespace Fablemarch.Battle;

// End of the battle.
public partial class StagePlayController
{
    bool isDefeatDue;

    /// <summary>
    /// Whether the battle is lost: all heroes are dead, the time is over, or a unit that had to survive has died.
    /// </summary>
    public bool IsDefeated => isDefeatDue || hmanager.CheckBlueDefeat();

    /// <summary>
    /// Whether no enemy is left in the last section, although the end of the battle may not have begun yet.
    /// </summary>
    internal bool IsWon => !isOver && !isPlayingSection && !isDefeatDue && wave >= Stage.WC - 1 && isMobDefeat();

    /// <summary>
    /// Whether the enemy that dies now is the last one, and the camera shows its fall in a close-up.
    /// </summary>
    internal virtual bool IsLastFallShown => BattleMode.Current.HasStory && IsWon;

    /// <summary>Whether the battle is over, or the heroes have won a round of a defence that goes on.</summary>
    internal virtual bool IsDecided => isOver;

    /// <summary>
    /// Whether the player has ended a battle in which the heroes have already won something. It counts as lost, but the
    /// heroes cheer at the end.
    /// </summary>
    internal virtual bool IsFarewell => false;

    /// <summary>
    /// Whether the heroes fight in the last section or against the last wave, and no boss is left there.
    /// </summary>
    internal bool IsLastBossDown => wave >= LastWithUnits && !BattleContext.Units.isExistBoss();

    /// <summary>
    /// Number of the last section or wave that has units, from 0. In a story battle with waves, an empty one follows
    /// it.
    /// </summary>
    int LastWithUnits => Stage.WC - (isWaveType && BattleMode.Current.HasStory ? 2 : 1);

    /// <summary>Number of completed sections.</summary>
    protected int sectionEndCount { get; private set; }

    /// <summary>
    /// Handles the command that ends the battle and starts the closing scene, in which the winners cheer. In some
    /// modes, its parameters contain a result code.
    /// </summary>
    public virtual void commandPlayHeroScene(CommandParameters parameters)
    {
        SetGameEnd();
        ReportSoon(isWin: true);
        Start(PlayEndWorld());
    }

    /// <summary>
    /// Checks whether the battle or the section is over. Called after each death, and when the time is over.
    /// </summary>
    public virtual void CheckGameEnd(bool immediatelyDefeat, bool isBlue)
    {
        // When the time is over, the heroes no longer gather for the next section.
        if (immediatelyDefeat && sectionTransition.IsWaiting) sectionTransition.End();
        // If this happens between two sections, the defeat is counted in the next one.
        isDefeatDue |= immediatelyDefeat;
        if (isOver || isPlayingSection) return;
        if (isDefeatDue || isBlue && hmanager.CheckBlueDefeat()) DefeatBlueTeam();
        else if (isBlue || !isMobDefeat()) return;
        else if (wave >= Stage.WC - 1) PlayHeroWin();
        else if (!isWaveType) Start(playNextSection());
    }

    public virtual bool isMobDefeat() => BattleContext.Units.getMobsExceptObjCount() == 0;

    internal void CountSection() => sectionEndCount++;

    public void SetGameEnd()
    {
        SetOver();
        BattleContext.Display?.CloseExitPopup(); // The player can't leave a decided battle.
        BattleContext.Camera.cameraNotUpdate = true;
        PlayAutoSkillMobStop();
    }

    public void WinBlueTeam() => PlayEndBattle(isBlueWin: true);

    public void DefeatBlueTeam()
    {
        SetGameEnd();
        PlayEndBattle(isBlueWin: false);
    }

    /// <summary>Marks the battle as over. This ends a pause, because its button disappears.</summary>
    protected void SetOver()
    {
        isOver = true;
        if (BattleContext.Clock.isPause) BattleContext.Display?.EndPause();
    }

    protected void PlayLineOutMobOut() => BattleContext.Units.GroupControl.DismissBystanders();

    protected void PlayAutoSkillMobStop() => BattleContext.Units.GroupControl.StopClockwork();

    protected void PlayHeroWin()
    {
        PlayLineOutMobOut();
        Command.send(Object, Command.Type.commandPlayHeroScene, [0]);
    }

    IEnumerator<Wait> PlayEndWorld()
    {
        sectionEndCount++;
        // The player sees the fight until the cut to the picture of the last shot.
        while (BattleContext.Camera.CloseUps.Shot is { HasBegun: false }) yield return Wait.Frame;
        // The player can't control anything any more.
        BattleContext.Display?.ShowDisplay(false);
        BattleContext.Field.HeroHPUICanvas.Active = false;
        BattleContext.Field.interactionManager?.BurstAll();
        BattleContext.Field.skillrangemanager.RemoveAllRange(); // They would cover the ground below the last unit.
        if (Loop.View.HasWindow) Start(HideOthers()); // PERF: without a window, no picture is drawn.
        if (BattleContext.Field.stageEvent != null)
        {
            // The camera may move to the unit that speaks in the last story scene.
            BattleContext.Camera.cameraNotUpdate &= !SectionStory.Has(StageEventScript.SECTION_KIND.END);
            BattleContext.Field.stageEvent.EndWordsOfFight();
            while (BattleContext.Field.stageEvent.IsEventPlaying()) yield return Wait.Frame;
            // The words of the last story scene would cover the last unit while it falls. Bosses get up in the scene,
            // which waits for them itself.
            bool isBossNext = Ending.LastBoss?.Get<StageUnitStatus>()?.getUnit().kind == Unit.KIND.BOSS;
            if (Loop.View.HasWindow && !isBossNext && SectionStory.Has(StageEventScript.SECTION_KIND.END))
            {
                while (BattleContext.Camera.CloseUps.IsFallUnfinished) yield return Wait.Frame;
                yield return Wait.For(VictoryCheer.ListenTogether());
            }
            yield return Wait.For(SectionStory.Tell(StageEventScript.SECTION_KIND.END));
            BattleContext.Field.stageEvent?.ClearTree(); // Otherwise the banner would cover who sits there.
        }
        WinBlueTeam();
    }

    /// <summary>
    /// Leaves only the heroes in the picture, so that no other unit or label covers them or the boss. Some units and
    /// labels appear late, because a skill was under way when the battle ended.
    /// </summary>
    IEnumerator<Wait> HideOthers()
    {
        // Seconds after which units and labels that have appeared meanwhile are hidden, too.
        const float CheckInterval = 0.2f;
        while (Ending.Phase < EndingPhase.Cheering)
        {
            BattleContext.Units.GroupControl.HideOthers();
            BattleContext.Field.Object.Get<BattleLabelLayout>()?.EndAll();
            yield return Wait.Seconds(CheckInterval);
        }
    }

    void PlayEndBattle(bool isBlueWin)
    {
        ReportSoon(isBlueWin);
        var (winners, losers) = (new List<SceneObject>(), new List<SceneObject>());
        if (IsFarewell)
        {
            BattleContext.Units.GetBlueTeam(false, winners);
            BattleContext.Units.GroupControl.HideEnemies();
            Start(new BattleEndSequence(this, isBlueWin, winners, losers).Play());
            return;
        }
        BattleContext.Units.GetBlueTeam(!isBlueWin, isBlueWin ? winners : losers);
        BattleContext.Units.GetRedTeam(isBlueWin, isBlueWin ? losers : winners);
        Start(new BattleEndSequence(this, isBlueWin, winners, losers).Play());
    }
}
