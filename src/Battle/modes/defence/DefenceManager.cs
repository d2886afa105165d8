namespace Fablemarch.Game;

/// <summary>A run on the bridge. It outlives the field, which is built anew after every tenth round.</summary>
public sealed partial class DefenceManager : Singleton<DefenceManager>
{
    /// <summary>In place of a card: none.</summary>
    public const int BUFF_NONE_INDEX = 4;

    const int Block = 10;

    static ReadOnlySpan<StageDataScript.ENV> Weathers =>
        [StageDataScript.ENV.HOT, StageDataScript.ENV.RAIN, StageDataScript.ENV.SNOW, StageDataScript.ENV.FOG, StageDataScript.ENV.DUST];

    readonly BridgeCards cards = new();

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

    public void SetRandomEnvironment() => (envKind, envValue) = (Weathers[Loop.Dice.Below(Weathers.Length)], 1 - 0.005f * startRound);

    /// <summary>A wave has started.</summary>
    public void setNextWave(int nowWave)
    {
        wave = nowWave;
        isStop |= isLastWave(nowWave);
        round = calculationRound(nowWave);
        if (Battle.Display != null) Battle.Display.UpdateWaveUI(round);
    }

    /// <summary>Where the next card is picked.</summary>
    public DefenceBuffCardSelect? warDefenceBuffSelect { get; set; }

    /// <summary>-1 for none.</summary>
    [Named] public int selectedIndex => cards.Selected;

    public void selectCard(int index)
    {
        cards.Select(index, index == BUFF_NONE_INDEX ? null : warDefenceBuffSelect.OrNull()?.BuffList[index].buff);
        Story.Done();
        warDefenceBuffSelect.OrNull()?.disable();
    }

    /// <summary>Its id, and what is left then.</summary>
    public void commandDefenceBuff(Parameters parameters)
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

    [Attaches]
    // On a new field nobody has to be called back.
    static void Attach() => DefenceBuffScript.HasTarget = static card => !Instance.IsReloaded && Battle.IsOpen && Instance.getBuffTarget(card) != null;
}
