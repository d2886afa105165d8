namespace Fablemarch.Game;

/// <summary>A run on the bridge. It outlives the field, which is built anew after every tenth round.</summary>
public sealed partial class DefenceManager : Singleton<DefenceManager>
{
    public const int BUFF_NONE_INDEX = 4;

    const int MostPoints = 10, Block = 10;

    static ReadOnlySpan<StageDataScript.ENV> Weathers => [StageDataScript.ENV.HOT, StageDataScript.ENV.RAIN, StageDataScript.ENV.SNOW, StageDataScript.ENV.FOG, StageDataScript.ENV.DUST];

    /// <summary>The clocks stand still.</summary>
    public bool isRoundTimePause { get; set; } = true;

    /// <summary>The wave last started, from 1; before the first of a field the one to come.</summary>
    public int wave { get; private set; }

    public int round { get; private set; }

    /// <summary>How many waves the run has.</summary>
    public int WAVE_MAX { get; set; }

    public int buffPoint { get; private set; }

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
        playRoundStartEvent = RecordManager.Instance.GetPlayEvent(RecordManager.EventRecordKind.DEFENCE_ROUND_START) < round && DefenceWaveScript.EXIST_STAGE_EVENT(round, DefenceWaveScript.WaveKind.DEFENCE_BEFORE);
        SetRandomEnvironment();
    }

    public void reset()
    {
        (isStop, isRedTeamDieWait, isRoundTimePause, IsReloaded, IsReporting) = (false, false, true, false, false);
        (createWave, buffPoint, selectedIndex, selectBuffId, selectBuffPoint) = (0, 0, -1, 0, 0);
        addBuffList.Clear();
        Results.Clear();
    }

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

    protected override void OnCreate()
    {
        Object.GetOrAdd<CommandName>().id = Object.Name;
        CommandManager.Instance.DefenceBuffChosen += commandDefenceBuff;
    }

    [Attaches]
    static void Attach() => DefenceBuffScript.HasTarget = static card => Instance.CanHelpNow(card);
}
