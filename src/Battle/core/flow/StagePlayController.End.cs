namespace Fablemarch.Game;

// How a battle ends.
public partial class StagePlayController
{
    bool isDefeatDue;

    /// <summary>Nobody is left who could win, or whoever had to live has fallen.</summary>
    public bool IsDefeated => isDefeatDue || hmanager.CheckBlueDefeat();

    /// <summary>How many sections have been played to their end.</summary>
    protected int sectionEndCount { get; private set; }

    /// <summary>The first receiver of a battle's end; modes read their own result codes.</summary>
    public virtual void commandPlayHeroScene(Parameters parameters)
    {
        SetGameEnd();
        Start(PlayEndWorld());
    }

    /// <summary>Asked after every death, and when the time is over.</summary>
    public virtual void CheckGameEnd(bool immediatelyDefeat, bool isBlue)
    {
        if (immediatelyDefeat && crossing.IsWaiting) crossing.End(); // Whatever keeps them from going on, the clock ends it.
        isDefeatDue |= immediatelyDefeat; // Who falls on the way to the next section is still missed there.
        if (isOver || isPlayingSection) return;
        if (isDefeatDue || isBlue && hmanager.CheckBlueDefeat()) DefeatBlueTeam();
        else if (isBlue || !isMobDefeat()) return;
        else if (wave >= Stage.WC - 1) PlayHeroWin();
        else if (!isWaveType) Start(playNextSection());
    }

    public virtual bool isMobDefeat() => Battle.Units.getMobsExceptObjCount() == 0;

    internal void CountSection() => sectionEndCount++;

    public void SetGameEnd()
    {
        isOver = true;
        Battle.Camera.cameraNotUpdate = true;
        PlayAutoSkillMobStop();
    }

    public void WinBlueTeam() => PlayEndBattle(isBlueWin: true);

    public void DefeatBlueTeam()
    {
        SetGameEnd();
        PlayEndBattle(isBlueWin: false);
    }

    protected void PlayLineOutMobOut() => Battle.Units.Orders.DismissBystanders();

    protected void PlayAutoSkillMobStop() => Battle.Units.Orders.StopClockwork();

    protected void PlayHeroWin()
    {
        PlayLineOutMobOut();
        Command.send(Object, Command.Type.commandPlayHeroScene, [0]);
    }

    IEnumerator<Wait> PlayEndWorld()
    {
        sectionEndCount++;
        if (Battle.Field.stageEvent != null)
        {
            Battle.Camera.cameraNotUpdate &= !Tales.Has(StageEventScript.SECTION_KIND.END); // Whoever has the last word is looked for.
            while (Battle.Field.stageEvent.IsEventPlaying()) yield return Wait.Frame;
            yield return Wait.For(Tales.Tell(StageEventScript.SECTION_KIND.END));
        }
        WinBlueTeam();
    }

    void PlayEndBattle(bool isBlueWin)
    {
        var (winners, losers) = (new List<SceneObject>(), new List<SceneObject>());
        Battle.Units.GetBlueTeam(!isBlueWin, isBlueWin ? winners : losers);
        Battle.Units.GetRedTeam(isBlueWin, isBlueWin ? losers : winners);
        Start(new BattleEnd(this, isBlueWin, winners, losers).Play());
    }
}
