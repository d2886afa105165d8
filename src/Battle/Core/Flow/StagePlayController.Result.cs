using System.Text;

namespace Fablemarch.Battle;

// Result of the battle. It is sent as soon as the battle is decided, so that it counts whatever happens while the
// heroes cheer. Only its page waits.
public partial class StagePlayController
{
    bool isReportBegun, isPageDue;
    Action? openPage;

    /// <summary>Whether the result is sent to the server. False for simulated battles.</summary>
    public bool IsReported { get; set; } = true;

    /// <summary>Whether the battle is decided, but its result must not be shown yet.</summary>
    public bool IsResultHeldBack => isOver && !isPageDue;

    /// <summary>Opens the result page, or waits for the server's reply. Called when the heroes have cheered.</summary>
    public virtual void SetResult(bool isWin)
    {
        isPageDue = true;
        openPage?.Invoke();
    }

    /// <summary>
    /// Sends the result to the server, and passes an action that opens the result page to
    /// <see cref="ShowWhenDue(Action)"/>.
    /// </summary>
    protected virtual void Report(bool isWin) =>
        WorldMode.Tell(isWin, WhileAlive<ResultUIData>(ShowWhenDue));

    /// <summary>Runs an action when the result can be shown, or at once if that is so already.</summary>
    internal void ShowWhenDue(Action open)
    {
        openPage = open;
        if (isPageDue) open();
    }

    protected void ShowWhenDue(ResultUIData result) => ShowWhenDue(() => Show(result));

    protected static void Show(ResultUIData result)
    {
        BatterySavingManager.Instance.AddResultData(result);
        if (BattleContext.Field.ResultUIManager != null) BattleContext.Field.ResultUIManager.ResultOn(result, 0);
    }

    /// <summary>
    /// Reports the battle in the next frame, because the log of battle commands must also contain what still happens in
    /// this frame, such as counting the last blow.
    /// </summary>
    void ReportSoon(bool isWin)
    {
        if (isReportBegun) return;
        isReportBegun = true;
        Start(Next());

        IEnumerator<Wait> Next()
        {
            yield return Wait.Frame;
            if (!IsReported || GameMaster.Instance.IsWatching) yield break;
            CompleteLog(isWin);
            Report(isWin);
        }
    }

    /// <summary>
    /// Stores the log of the battle. The player sees the last losers fall only later, but they are dead in the log.
    /// </summary>
    void CompleteLog(bool isWin)
    {
        using var losers = Loop.RentList<SceneObject>();
        if (isWin) BattleContext.Units.GetRedTeam(true, losers);
        else BattleContext.Units.GetBlueTeam(true, losers);
        var falls = new StringBuilder();
        foreach (var loser in losers)
            if (BattleEndSequence.IsToFall(loser))
                HelperCommand.AppendLog(falls, Command.KIND.GAME_PLAY, loser, Command.Type.commandCheckDie,
                    [CommandName.IdOf(null)]);
        Command.close();
        UIDataManager.Instance.battleLog += falls;
    }
}
