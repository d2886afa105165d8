namespace Fablemarch.Battle;

/// <summary>
/// Starts the next battle of an automatic series after a countdown, and offers to repeat a finished series.
/// </summary>
sealed class ResultAutoRepeat(ResultUIManager screen, LeagueGradeUp grade)
{
    const int CountdownSeconds = 3; // Seconds before the next battle of a series starts.
    const double RoundingTolerance = 0.001; // Seconds by which sums of frame times may be too short.

    Coroutine? counting;
    int rest; // Battles that were still to follow when the page opened.

    static GameMaster Master => GameMaster.Instance;

    static BattleMode Mode => BattleMode.Get(Master.GetLineupKind());

    /// <summary>Continues the series, or offers to repeat it if it has ended.</summary>
    /// <param name="marches">Number of battles in the series so far.</param>
    public void Offer(int marches)
    {
        screen.occupyButton.Object.Active = false;
        screen.batteryModButton.Object.Active = false;
        screen.autoRetryText.Text = "";
        if (!Master.isAutoPlaying || Master.IsMaxDailyBattle() || Master.Series.HasPassEnded)
            Master.Series.Set(Mode, 0);
        if (!ITutorial.Current.IsDue && Master.CheckRetry()) counting = screen.Start(CountDown());
        else if (Master.GetLastRetryCount() > 0)
        {
            int more = Master.Series.LengthOfRepeat(Mode);
            screen.occupyButton.Object.GetBelow<Label>(hiddenToo: true)!.Text =
                $"{Lang.MSG("OccupyBattle")} +{more + 1}";
            screen.batteryModButton.Object.GetBelow<Label>(hiddenToo: true)!.Text = Lang.Format("RESULT_RUN", marches);
            (screen.occupyButton.Object.Active, screen.batteryModButton.Object.Active) = (more > 0, marches > 1);
        }
        rest = Master.GetRetryCount();
    }

    /// <summary>
    /// Returns to the series as it was when the page opened. The player may have chosen to repeat it and then refused
    /// the price.
    /// </summary>
    public void Resume() => Master.Series.Set(Mode, rest);

    /// <summary>Ends the countdown. The player decides how to go on.</summary>
    public void Stop()
    {
        if (counting is not { } running) return;
        running.Stop();
        counting = null;
        (screen.autoRetryText.Text, screen.startButton.Usable) = ("", true);
    }

    IEnumerator<Wait> CountDown()
    {
        screen.disableButton(screen.startButton);
        yield return Wait.Until(() => !grade.IsPlaying);
        for (int left = CountdownSeconds; left > 0; left--)
        {
            screen.autoRetryText.Text = Lang.Format("AUTO_RETRY_DESC", left, Master.GetRetryCount() + 1);
            double next = screen.Clock.Now + 1;
            yield return Wait.Until(() => screen.IsReading || screen.Clock.Now >= next - RoundingTolerance);
            if (!screen.IsReading) continue;
            screen.autoRetryText.Text = "";
            yield return Wait.Until(() => !screen.IsReading);
            left = CountdownSeconds + 1; // The player may want to read something else.
        }
        screen.autoRetryText.Text = "";
        if (!Master.isLoadingComplete) yield break; // The player has left for another screen, which is still loading.
        if (screen.Accepts()) BattleContext.Display?.PlayAutoRetry();
        // The player has pressed another button at the same moment, so he decides how to go on.
        else screen.startButton.Usable = true;
    }
}
