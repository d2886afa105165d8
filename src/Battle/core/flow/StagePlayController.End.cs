namespace Fablemarch.Battle;

// How a battle ends.
public partial class StagePlayController
{
    bool isDefeatDue;

    /// <summary>Nobody is left who could win, or whoever had to live has fallen.</summary>
    public bool IsDefeated => isDefeatDue || hmanager.CheckBlueDefeat();

    /// <summary>How many sections have been played to their end.</summary>
    protected int sectionEndCount { get; private set; }

    /// <summary>The first receiver of a battle's end; modes read their own result codes.</summary>
    public virtual void commandPlayHeroScene(CommandParameters parameters)
    {
        SetGameEnd();
        Start(PlayEndWorld());
    }

    /// <summary>Asked after every death, and when the time is over.</summary>
    public virtual void CheckGameEnd(bool immediatelyDefeat, bool isBlue)
    {
        if (immediatelyDefeat && sectionTransition.IsWaiting) sectionTransition.End(); // Whatever keeps them from going on, the clock ends it.
        isDefeatDue |= immediatelyDefeat; // Who falls on the way to the next section is still missed there.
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
        isOver = true;
        BattleContext.Camera.cameraNotUpdate = true;
        PlayAutoSkillMobStop();
    }

    public void WinBlueTeam() => PlayEndBattle(isBlueWin: true);

    public void DefeatBlueTeam()
    {
        SetGameEnd();
        PlayEndBattle(isBlueWin: false);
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
        if (BattleContext.Field.stageEvent != null)
        {
            BattleContext.Camera.cameraNotUpdate &= !SectionStory.Has(StageEventScript.SECTION_KIND.END); // Whoever has the last word is looked for.
            while (BattleContext.Field.stageEvent.IsEventPlaying()) yield return Wait.Frame;
            yield return Wait.For(SectionStory.Tell(StageEventScript.SECTION_KIND.END));
        }
        WinBlueTeam();
    }

    void PlayEndBattle(bool isBlueWin)
    {
        var (winners, losers) = (new List<SceneObject>(), new List<SceneObject>());
        BattleContext.Units.GetBlueTeam(!isBlueWin, isBlueWin ? winners : losers);
        BattleContext.Units.GetRedTeam(isBlueWin, isBlueWin ? losers : winners);
        Start(new BattleEndSequence(this, isBlueWin, winners, losers).Play());
    }
}
