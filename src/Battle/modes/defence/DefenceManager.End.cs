using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game;

// The end of a round: the server hears of it, and the run waits for its answer.
public sealed partial class DefenceManager
{
    Routine? coRoundEnd;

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
        Battle.Controller!.CheckGameEnd(immediatelyDefeat: true, isBlue: true);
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
