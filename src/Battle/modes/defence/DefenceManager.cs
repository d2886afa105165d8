using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>A run on the bridge. It outlives the field, which is built anew after every tenth round.</summary>
public sealed partial class DefenceManager : Singleton<DefenceManager>
{
    /// <summary>In place of a card: none.</summary>
    public const int BUFF_NONE_INDEX = 4;

    const int Block = 10;

    static ReadOnlySpan<StageDataScript.ENV> Weathers =>
        [StageDataScript.ENV.HOT, StageDataScript.ENV.RAIN, StageDataScript.ENV.SNOW, StageDataScript.ENV.FOG, StageDataScript.ENV.DUST];

    readonly DefenceBuffCards cards = new();

    /// <summary>The clocks stand still.</summary>
    public bool isRoundTimePause { get; set; } = true;

    /// <summary>The wave last started, from 1; before the first of a field the one to come.</summary>
    public int wave { get; private set; }

    public int round { get; private set; }

    /// <summary>How many waves the run has.</summary>
    public int WAVE_MAX { get; set; }

    public int buffPoint => cards.Points;

    /// <summary>The wave last started is the last of its round.</summary>
    public bool isStop { get; private set; }

    /// <summary>The round ends as soon as its last enemies have fallen.</summary>
    public bool isRedTeamDieWait { get; set; }

    public int startRound { get; private set; } = 1;

    /// <summary>The last that the server has confirmed.</summary>
    public int lastClearRound { get; private set; }

    /// <summary>The run opens with a story.</summary>
    public bool playRoundStartEvent { get; private set; }

    public StageDataScript.ENV envKind { get; private set; }

    public float envValue { get; private set; }

    /// <summary>What each confirmed round has brought.</summary>
    public List<ResultUIData> Results { get; } = [];

    /// <summary>The last round of this run that was held; 0 for none. The one in which it falls is confirmed as well.</summary>
    public int HeldRound => Results.Count(static one => one.isWin) is > 0 and var held ? startRound + held - 1 : 0;

    /// <summary>A round is held, and the next has not begun.</summary>
    public bool IsBetweenRounds => isStop && !isRedTeamDieWait;

    /// <summary>Between two rounds no time passes.</summary>
    public bool IsTimeHeld => isRoundTimePause || IsBetweenRounds;

    public void SetStartRound(int round)
    {
        reset();
        startRound = lastClearRound = this.round = round;
        wave = calculationWave(round);
        createWave = calculationWave(round + 1);
        playRoundStartEvent = RecordManager.Instance.GetPlayEvent(RecordManager.EventRecordKind.DEFENCE_ROUND_START) < round
            && DefenceWaveScript.EXIST_STAGE_EVENT(round, DefenceWaveScript.WaveKind.DEFENCE_BEFORE);
        SetRandomEnvironment();
    }

    public void reset()
    {
        isStop = false;
        isRedTeamDieWait = false;
        isRoundTimePause = true;
        IsReloaded = false;
        IsReporting = false;
        createWave = 0;
        cards.Forget();
        Results.Clear();
    }

    /// <summary>Whoever fought there is gone.</summary>
    public void Leave() => cards.Forget();

    public void SetEnvironment(StageDataScript.ENV kind, float value) => (envKind, envValue) = (kind, value);

    public void SetRandomEnvironment() => (envKind, envValue) = (Weathers[Loop.VisualDice.Below(Weathers.Length)], 1 - 0.005f * startRound);

    /// <summary>A wave has started.</summary>
    public void setNextWave(int nowWave)
    {
        wave = nowWave;
        isStop |= isLastWave(nowWave);
        round = calculationRound(nowWave);
        if (BattleContext.Display != null) BattleContext.Display.UpdateWaveUI(round);
    }

    /// <summary>Where the next card is picked.</summary>
    public DefenceBuffCardSelect? warDefenceBuffSelect { get; set; }

    /// <summary>-1 for none.</summary>
    [FixedName] public int selectedIndex => cards.Selected;

    public void selectCard(int index)
    {
        cards.Select(index, index == BUFF_NONE_INDEX ? null : warDefenceBuffSelect.OrNull()?.BuffList[index].buff);
        Story.Done();
        warDefenceBuffSelect.OrNull()?.disable();
    }

    /// <summary>Its id, and what is left then.</summary>
    public void commandDefenceBuff(CommandParameters parameters)
    {
        if (parameters.Int(0) is not 0 and var id && DefenceBuffScript.GET(id) is { } card) cards.useBuffCard(card);
        cards.Drop();
    }

    public void setBuffTarget(int index, int unitId) => cards.setBuffTarget(index, unitId);

    /// <summary>Whom it would help; null for everybody, or nobody.</summary>
    public SceneObject? getBuffTarget(DefenceBuffScript card) => cards.getBuffTarget(card);

    protected override void OnCreate()
    {
        Object.GetOrAdd<CommandName>().id = Object.Name;
        CommandManager.Instance.DefenceBuffChosen += commandDefenceBuff;
    }

    // How rounds and waves are counted.
    public static int calculationRound(int wave) => DefenceRounds.RoundOf(wave);

    public static int calculationWave(int round) => DefenceRounds.FirstWaveOf(round);

    public static bool isLastWave(int checkWave) => DefenceRounds.IsLastOfRound(checkWave);

    /// <param name="round">The highest that the player has held.</param>
    public static int calculationStartRound(int round) => DefenceRounds.StartAfter(round);

    // What is said on the bridge.
    public static void StageEvent(StageEventScript.DEFENCE_KIND kind, int id)
    {
        if (kind != StageEventScript.DEFENCE_KIND.WAVE_EVENT || id != 0) Story.PlayEvent(kind, id);
    }

    public static void StageEvent(List<int> events) => Story.PlayEvent(events);

    /// <summary>Who acts before or after that round is there in time.</summary>
    public static void PreadingEventActor(int round)
    {
        foreach (var kind in (ReadOnlySpan<DefenceWaveScript.WaveKind>)[DefenceWaveScript.WaveKind.DEFENCE_BEFORE, DefenceWaveScript.WaveKind.WAVE_AFTER])
            foreach (int id in DefenceWaveScript.GET_STAGE_EVENT_LIST(round, kind))
                if (StageEventScript.FindDefenceWaveEvent(StageEventScript.DEFENCE_KIND.WAVE_EVENT,
                    id) is { screen_direction: StageEventScript.SCREEN_DIRECTION.ENTER,
                        direction_kind: StageEventScript.DIRECTION_KIND.SCREEN or StageEventScript.DIRECTION_KIND.MSG_AND_SCREEN } row)
                    Story.PreloadingHero(StageEventScript.setEventHeroList(row.screen_direction_value));
    }

    // The end of a round: the server hears of it, and the run waits for its answer.
    Coroutine? coRoundEnd;

    /// <summary>A round is told and not yet answered.</summary>
    public bool IsReporting { get; private set; }

    /// <summary>Tells the server of a round: its points, who hears the answer, and what follows when the player gives it up.</summary>
    public Action<string, Action<DefenceEnd>, Action> Report { get; set; } = DefenceEnd.Request;

    public IEnumerator<Wait> PlayRoundEnd(bool isWin, string point, bool isFinish, int commandValue, bool isOver)
    {
        coRoundEnd?.Stop();
        var ending = Start(RoundEnd(isWin, point, isFinish, commandValue, isOver));
        coRoundEnd = ending;
        yield return ending;
    }

    /// <summary>The player stops between two rounds.</summary>
    public void defenceAbort()
    {
        SoundManager.instance.EndBGM();
        BattleContext.Controller!.CheckGameEnd(immediatelyDefeat: true, isBlue: true);
        warDefenceBuffSelect.OrNull()?.deactive();
    }

    IEnumerator<Wait> RoundEnd(bool isWin, string point, bool isFinish, int commandValue, bool isOver)
    {
        IsReporting = true; // Before the battle hears that it is over: its result waits for the answer.
        Command.send(Object, Command.Type.commandPlayHeroScene, [commandValue, isOver]);
        Command.close();
        int before = UserData.Instance.Exp;
        Report(point, Answered, GiveUp);
        while (IsReporting) yield return Wait.Frame;

        void Answered(DefenceEnd end)
        {
            if (!end.IsSucceed()) return; // The player is asked what to do.
            var result = new ResultUIData();
            result.initDefence(isFinish);
            result.isWin = isWin;
            result.Hear(end, before);
            BatterySavingManager.Instance.AddResultData(result);
            Results.Add(result);
            Command.resetGamePlay();
            lastClearRound = round;
            IsReporting = false;
        }

        void GiveUp()
        {
            IsReporting = false;
            if (!isOver) Command.send(Object, Command.Type.commandPlayHeroScene, [DefencePlayController.Stopped]);
        }
    }
}
