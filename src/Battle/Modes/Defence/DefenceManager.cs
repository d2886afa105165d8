using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>
/// Manages a defence: its rounds, waves of monsters, buff cards and results. Stays when a new battlefield is loaded.
/// </summary>
public sealed partial class DefenceManager : Singleton<DefenceManager>
{
    /// <summary>Index of the card that buys nothing.</summary>
    public const int BUFF_NONE_INDEX = 4;

    static ReadOnlySpan<StageDataScript.ENV> Weathers =>
        [StageDataScript.ENV.HOT, StageDataScript.ENV.RAIN, StageDataScript.ENV.SNOW, StageDataScript.ENV.FOG,
            StageDataScript.ENV.DUST];

    readonly DefenceBuffCards cards = new();
    Coroutine? coRoundEnd;

    /// <summary>
    /// Whether the clocks of the battle are stopped. True before the first round, and from the end of each round until
    /// the next one starts.
    /// </summary>
    public bool isRoundTimePause { get; set; } = true;

    /// <summary>
    /// Number of the most recently started wave, counted from 1 over all rounds. Before the first wave of a
    /// battlefield, the number of that wave.
    /// </summary>
    public int wave { get; private set; }

    public int round { get; private set; }

    /// <summary>Number of the final wave in the whole defence.</summary>
    public int WAVE_MAX { get; set; }

    public int buffPoint => cards.Points;

    /// <summary>Whether the most recently started wave is the final one of its round.</summary>
    public bool isStop { get; private set; }

    /// <summary>Whether the round ends as soon as all its monsters are dead.</summary>
    public bool isRedTeamDieWait { get; set; }

    public int startRound { get; private set; } = 1;

    /// <summary>
    /// Number of the round whose result the server has confirmed most recently. Before that, the first round of this
    /// defence.
    /// </summary>
    public int lastClearRound { get; private set; }

    /// <summary>Whether the defence starts with a story scene.</summary>
    public bool playRoundStartEvent { get; private set; }

    public StageDataScript.ENV envKind { get; private set; }

    public float envValue { get; private set; }

    /// <summary>Result of each confirmed round, including the one that was lost.</summary>
    public List<ResultUIData> Results { get; } = [];

    /// <summary>Screen on which the player chooses a buff card. Null before it was first opened.</summary>
    public DefenceBuffCardSelect? warDefenceBuffSelect { get; set; }

    /// <summary>Whether the result of a round was sent to the server and the reply hasn't arrived yet.</summary>
    public bool IsReporting { get; private set; }

    /// <summary>
    /// Callback that reports a round to the server. Parameters: text with the formula for the player's points, callback
    /// for the reply, and callback if the player ends the defence instead of sending a failed report again.
    /// </summary>
    public Action<string, Action<DefenceEnd>, Action> Report { get; set; } = DefenceEnd.Request;

    /// <summary>Number of the highest round that the heroes have won in this defence. 0 for none.</summary>
    public int HeldRound =>
        Results.Count(static result => result.isWin) is > 0 and var held ? startRound + held - 1 : 0;

    /// <summary>Whether a round was won and the next one hasn't started.</summary>
    public bool IsBetweenRounds => isStop && !isRedTeamDieWait;

    /// <summary>
    /// Whether the clocks of the battle stand still: because of isRoundTimePause, or between two rounds.
    /// </summary>
    public bool IsTimeHeld => isRoundTimePause || IsBetweenRounds;

    public void SetStartRound(int round)
    {
        reset();
        startRound = lastClearRound = this.round = round;
        wave = calculationWave(round);
        createWave = calculationWave(round + 1);
        playRoundStartEvent =
            RecordManager.Instance.GetPlayEvent(RecordManager.EventRecordKind.DEFENCE_ROUND_START) < round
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
        cards.Clear();
        Results.Clear();
    }

    /// <summary>
    /// Resets the buff cards when the battlefield is left, because their buffs belong to units that no longer exist.
    /// </summary>
    public void Leave() => cards.Clear();

    public void SetEnvironment(StageDataScript.ENV kind, float value) => (envKind, envValue) = (kind, value);

    /// <summary>Chooses the weather from the seed of the battle, whose own random numbers begin later.</summary>
    public void SetRandomEnvironment()
    {
        var dice = new VisualDice(Mathfx.Get(GameMaster.Instance.Seed));
        (envKind, envValue) = (Weathers[dice.Below(Weathers.Length)], 1 - 0.005f * startRound);
    }

    /// <summary>Stores the number of the wave that has started.</summary>
    public void setNextWave(int nowWave)
    {
        wave = nowWave;
        isStop |= isLastWave(nowWave);
        round = calculationRound(nowWave);
        BattleContext.Display?.UpdateWaveUI(round);
    }

    /// <summary>Index of the selected buff card. -1 for none.</summary>
    [FixedName] public int selectedIndex => cards.Selected;

    public void selectCard(int index)
    {
        cards.Select(index, index == BUFF_NONE_INDEX ? null : warDefenceBuffSelect.OrNull()?.BuffList[index].buff);
        Story.Done();
        warDefenceBuffSelect.OrNull()?.disable();
    }

    /// <summary>
    /// Handles the command that buys a buff card. Parameters: ID of the card and the remaining points.
    /// </summary>
    public void commandDefenceBuff(CommandParameters parameters)
    {
        if (parameters.Int(0) is not 0 and var id && DefenceBuffScript.GET(id) is { } card) cards.useBuffCard(card);
        cards.Drop();
    }

    public void setBuffTarget(int index, int unitId) => cards.setBuffTarget(index, unitId);

    /// <summary>Returns the hero who would get the card's buff. Null if it is for all heroes or for none.</summary>
    public SceneObject? getBuffTarget(DefenceBuffScript card) => cards.getBuffTarget(card);

    protected override void OnCreate()
    {
        Object.GetOrAdd<CommandName>().id = Object.Name;
        CommandManager.Instance.DefenceBuffChosen += commandDefenceBuff;
    }

    // Numbers of rounds and waves.
    public static int calculationRound(int wave) => DefenceRounds.RoundOf(wave);

    public static int calculationWave(int round) => DefenceRounds.FirstWaveOf(round);

    public static bool isLastWave(int checkWave) => DefenceRounds.IsLastOfRound(checkWave);

    /// <summary>Returns the round at which the next defence starts.</summary>
    /// <param name="round">Highest round that the player has held.</param>
    public static int calculationStartRound(int round) => DefenceRounds.StartAfter(round);

    // Story scenes.
    public static void StageEvent(StageEventScript.DEFENCE_KIND kind, int id)
    {
        if (kind != StageEventScript.DEFENCE_KIND.WAVE_EVENT || id != 0) Story.PlayEvent(kind, id);
    }

    public static void StageEvent(List<int> events) => Story.PlayEvent(events);

    /// <summary>Loads the characters for the story scenes before and after the round.</summary>
    public static void PreadingEventActor(int round)
    {
        foreach (var kind in (ReadOnlySpan<DefenceWaveScript.WaveKind>)[DefenceWaveScript.WaveKind.DEFENCE_BEFORE,
            DefenceWaveScript.WaveKind.WAVE_AFTER])
            foreach (int id in DefenceWaveScript.GET_STAGE_EVENT_LIST(round, kind))
            {
                var row = StageEventScript.FindDefenceWaveEvent(StageEventScript.DEFENCE_KIND.WAVE_EVENT, id);
                if (row != null && IsEntrance(row))
                    Story.PreloadingHero(StageEventScript.setEventHeroList(row.screen_direction_value));
            }

        static bool IsEntrance(StageEventScript row) =>
            row.screen_direction == StageEventScript.SCREEN_DIRECTION.ENTER && row.direction_kind
                is StageEventScript.DIRECTION_KIND.SCREEN or StageEventScript.DIRECTION_KIND.MSG_AND_SCREEN;
    }

    // End of a round: it is reported to the server, and the defence waits for the reply.
    public IEnumerator<Wait> PlayRoundEnd(bool isWin, string point, bool isFinish, int commandValue, bool isOver)
    {
        coRoundEnd?.Stop();
        var ending = Start(RoundEnd(isWin, point, isFinish, commandValue, isOver));
        coRoundEnd = ending;
        yield return ending;
    }

    /// <summary>Ends the defence between two rounds.</summary>
    public void defenceAbort()
    {
        SoundManager.instance.EndBGM();
        setHeroAnimation(true); // They cheer at the end.
        BattleContext.Controller!.CheckGameEnd(immediatelyDefeat: true, isBlue: true);
        warDefenceBuffSelect.OrNull()?.deactive();
    }

    IEnumerator<Wait> RoundEnd(bool isWin, string point, bool isFinish, int commandValue, bool isOver)
    {
        if (!GameMaster.Instance.isLoadingComplete) yield break; // The player has left during the round.
        IsReporting = true; // Set before the battle ends, because its result waits for the reply.
        Command.send(Object, Command.Type.commandPlayHeroScene, [commandValue, isOver]);
        Command.close();
        int before = UserData.Instance.Exp;
        Report(point, Answered, GiveUp);
        while (IsReporting) yield return Wait.Frame;

        void Answered(DefenceEnd end)
        {
            if (!end.IsSucceed()) return; // The player is asked whether to send it again.
            var result = new ResultUIData();
            result.initDefence(isFinish);
            result.isWin = isWin;
            result.Fill(end, before);
            BatterySavingManager.Instance.AddResultData(result);
            Results.Add(result);
            Command.resetGamePlay();
            lastClearRound = round;
            IsReporting = false;
        }

        void GiveUp()
        {
            IsReporting = false;
            GameMaster.Instance.EndSeries();
            if (BattleContext.Controller is { isOver: false }) // The player may have left meanwhile.
                Command.send(Object, Command.Type.commandPlayHeroScene, [DefencePlayController.StoppedByPlayer]);
        }
    }
}
