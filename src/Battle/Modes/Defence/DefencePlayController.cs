using System.Globalization;

namespace Fablemarch.Battle;

/// <summary>
/// Controls a defence on one battlefield: waves of monsters and a pause after each round, until the heroes lose or have
/// won all rounds.
/// </summary>
public partial class DefencePlayController : WarIslandPlayController
{
    /// <summary>Time limit of a round in seconds.</summary>
    public const float RoundSeconds = 300;

    /// <summary>
    /// Result code for a defence that the player has ended. The round that was running then doesn't count.
    /// </summary>
    public const int StoppedByPlayer = 2;

    /// <summary>Result code for a defence in which the heroes have fallen.</summary>
    protected const int LostCode = 0;

    /// <summary>Result code for a round that the heroes have won.</summary>
    protected const int WonCode = 1;

    bool isFarewell;

    protected static DefenceManager Manager => DefenceManager.Instance;

    static EventSceneHandler Story => BattleContext.Field.stageEvent!;

    /// <summary>Whether the first wave of a battlefield is about to start. The heroes then have full health.</summary>
    protected bool isFirstStart { get; set; }

    /// <summary>Whether the story scenes of the defence are played.</summary>
    protected virtual bool HasStories => true;

    /// <summary>Always false, because a defence introduces its bosses in story scenes instead.</summary>
    public override bool IsBossToCome => false;

    /// <summary>Whether the monster that dies now is the last one of the round.</summary>
    // PERF: without a window, no picture is drawn.
    internal override bool IsLastFallShown => Loop.View.HasWindow && Manager.isRedTeamDieWait && IsRoundWon;

    internal override bool IsFarewell => isFarewell;

    internal override bool IsDecided => isOver || Manager.isStop && IsRoundWon;

    /// <summary>
    /// Whether all monsters that have appeared are dead. Those of earlier waves may outlive the last wave.
    /// </summary>
    bool IsRoundWon => BattleContext.Units.IsRedTeamAllDeath() && checkRoundEnd();

    protected virtual int Waves => Stage.WC;

    protected override float Radius => Manager.round <= DefenceMode.LastRoundOnSmallField ? 14 : 15;

    public override void StartBattleScene()
    {
        BattleContext.Display?.ShowDisplay(false);
        hmanager.playHeroSceneDelay();
    }

    public override void StartPlay(float delay)
    {
        coPlayWave = Start(PlayWave());
        isStart = isFirstStart = true;
    }

    public override IEnumerator<Wait> PlayWave()
    {
        var weather = BattleContext.Field.enviromentmanager;
        weather.SetEnvValue((int)Manager.envKind, Manager.envValue);
        weather.SetEnvironmentEffectPosition(-17, 8.5f);
        BattleContext.Display?.UpdateEnviroment(weather.HarmfulKind);
        Manager.WAVE_MAX = Waves;
        wave = Manager.wave - 1;
        yield return Wait.For(playDefenceStartEvent());
        if (Manager.IsReloaded) yield return Wait.For(Manager.PlayAfterLoading());
        yield return Wait.For(playRoundStartEvent());
        while (wave < Manager.WAVE_MAX && !isOver)
        {
            if (Manager.isStop)
            {
                yield return Wait.For(Manager.PlayRoundStart());
                if (isOver || Manager.IsReloaded) yield break;
                yield return Wait.For(playRoundStartEvent());
                BattleContext.Clock.SetRoundTimeLimit(RoundSeconds);
            }
            Manager.isRoundTimePause = false;
            yield return Wait.Frame;
            startWave();
            BattleContext.Camera.playGameCamera();
            yield return Wait.Seconds(1);
            Manager.setNextWave(wave + 1);
            yield return Wait.For(Manager.isStop ? EndRound() : waitWaveEnd(Stage.WT));
            wave++;
            isWaveStart = true;
        }
    }

    public override void startWave()
    {
        BattleContext.Units.GroupControl.BeginWithoutStory();
        BattleContext.Display?.ShowDisplay(true);
        if (isFirstStart) hmanager.SetDefaultHP();
        isFirstStart = false;
        coWaveStartEvent?.Stop();
        coWaveStartEvent =
            Start(waveStartEvent(DefenceManager.calculationRound(wave + 1), DefenceRounds.PlaceOf(wave + 1)));
        OpenGates();
    }

    public override void CheckGameEnd(bool immediatelyDefeat, bool isBlue)
    {
        if (isOver) return;
        if (immediatelyDefeat && !BattleContext.Clock.IsRoundTimeOver())
        {
            Command.send(Object, Command.Type.commandDefenceRound, [Manager.round]);
            Story.Done();
            Command.send(Object, Command.Type.commandPlayHeroScene, [StoppedByPlayer]);
        }
        else if (immediatelyDefeat || isBlue && hmanager.CheckBlueDefeat())
        {
            // Poison can kill the last hero between two rounds. Then the next round doesn't count as lost.
            if (Manager.IsBetweenRounds) Manager.defenceAbort();
            else End(defenceDefeat());
        }
        else if (!isBlue && isMobDefeat() && wave + 1 >= Manager.WAVE_MAX) End(defenceWin());
    }

    public override bool isMobDefeat() => checkRoundEnd();

    public bool checkRoundEnd() => BattleContext.Units.getMobsExceptObjCount() == 0;

    /// <summary>
    /// Handles the command for the end of a round or of the defence. Parameters: result code, and whether the defence
    /// is over.
    /// </summary>
    public override void commandPlayHeroScene(CommandParameters parameters)
    {
        if (parameters.Length > 1 && !parameters.Flag(1)) return;
        SetGameEnd();
        // Decided only once, because the server may confirm the last round while the end is shown.
        // PERF: without a window, no picture is drawn.
        isFarewell = parameters.Int(0) == StoppedByPlayer && (Manager.HeldRound > 0 || Manager.IsReporting)
            && Loop.View.HasWindow && !hmanager.CheckBlueDefeat();
        if (parameters.Int(0) == WonCode) Start(Celebrate());
        else DefeatBlueTeam();

        IEnumerator<Wait> Celebrate()
        {
            yield return Wait.For(playRoundEndEvent());
            WinBlueTeam();
        }
    }

    /// <summary>
    /// Waits until the server has confirmed the most recent round, which <see cref="DefenceManager"/> reports.
    /// </summary>
    protected override void Report(bool isWin)
    {
        Start(AwaitLastRound());

        IEnumerator<Wait> AwaitLastRound()
        {
            while (Manager.IsReporting) yield return Wait.Frame;
            ShowWhenDue(Open);
        }

        void Open()
        {
            if (Manager.Results.Count == 0) BattleMode.Current.Leave();
            else if (BattleContext.Field.ResultUIManager != null)
                BattleContext.Field.ResultUIManager.ResultOn(Manager.Results, isWin);
        }
    }

    public override string calculationResultPoint() =>
        BattlePoints.TextOfDefence(Manager.buffPoint, getKillCount(), getGiveAllDamage(), getGetAllDamage(),
            getRankPoint());

    public override float getRankPoint() => 1;

    protected virtual IEnumerator<Wait> defenceWin() =>
        Manager.PlayRoundEnd(true, calculationResultPoint(), isFinish: true, WonCode, isOver: true);

    /// <summary>Coroutine that reports a won round to the server if more rounds follow.</summary>
    protected virtual IEnumerator<Wait> TellRound() =>
        Manager.PlayRoundEnd(true, calculationResultPoint(), isFinish: false, WonCode, isOver: false);

    protected virtual IEnumerator<Wait> defenceDefeat() =>
        Manager.PlayRoundEnd(false, calculationResultPoint(), isFinish: true, LostCode, isOver: true);

    /// <summary>Waits until the time of the wave has passed, or all its monsters are dead.</summary>
    protected IEnumerator<Wait> waitWaveEnd(float waveTime)
    {
        for (float t = 0; t < waveTime && !BattleContext.Units.IsRedTeamAllDeath(); t += Clock.Delta)
            yield return Wait.Frame;
        yield return Wait.Frame;
    }

    IEnumerator<Wait> EndRound()
    {
        Manager.isRedTeamDieWait = true;
        while (!BattleContext.Units.IsRedTeamAllDeath()) yield return Wait.Frame;
        Manager.isRoundTimePause = true;
        while (!checkRoundEnd()) yield return Wait.Frame;
        Manager.isRedTeamDieWait = false;
        if (isOver) yield break;
        // Before the story scene, so that the round counts even if the player closes the game meanwhile.
        var report = Start(TellRound());
        // PERF: without a window, no picture is drawn.
        if (Loop.View.HasWindow) yield return Wait.For(new RoundVictory(this).Play());
        if (isOver) yield break;
        yield return Wait.For(playRoundEndEvent());
        yield return report;
    }

    /// <summary>Ends the defence with the given coroutine. Later deaths no longer change the result.</summary>
    void End(IEnumerator<Wait> how)
    {
        Story.Done();
        SetOver();
        Start(how);
    }
}
