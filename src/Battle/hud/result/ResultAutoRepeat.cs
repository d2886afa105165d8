namespace Fablemarch.Battle;

/// <summary>Starts the next battle of an automatic series after a countdown, and offers to repeat a finished series.</summary>
sealed class ResultAutoRepeat(ResultUIManager screen, LeagueGradeUp grade)
{
    const int Countdown = 3;

    Coroutine? counting;

    static GameMaster Master => GameMaster.Instance;

    public void Offer()
    {
        (screen.occupyButton.Object.Active, screen.batteryModButton.Object.Active, screen.autoRetryText.Text) = (false, false, "");
        if (!ITutorial.Current.IsDue && Master.CheckRetry()) counting = screen.Start(CountDown());
        else if (Master.GetLastRetryCount() is > 0 and var last)
        {
            screen.occupyButton.Object.GetBelow<Label>(hiddenToo: true)!.Text = $"{Lang.MSG("OccupyBattle")} +{last + 1}";
            screen.batteryModButton.Object.GetBelow<Label>(hiddenToo: true)!.Text = Lang.FORMAT("RESULT_RUN", last + 1);
            (screen.occupyButton.Object.Active, screen.batteryModButton.Object.Active) = (true, true);
        }
    }

    public void Stop()
    {
        counting?.Stop();
        counting = null;
    }

    IEnumerator<Wait> CountDown()
    {
        screen.disableButton(screen.startButton);
        yield return Wait.Until(() => !grade.IsPlaying);
        for (int left = Countdown; left > 0; left--)
        {
            screen.autoRetryText.Text = Lang.FORMAT("AUTO_RETRY_DESC", left, Master.GetRetryCount() + 1);
            yield return Wait.Seconds(1);
        }
        screen.autoRetryText.Text = "";
        if (screen.Accepts()) BattleContext.Display.PlayAutoRetry();
        else screen.startButton.Usable = true; // The player has pressed another button at the same moment, so he decides how to go on.
    }
}
