namespace Fablemarch.Battle;

// Ways to leave the page: to the same battle, to the next one, or to the lobby.
public sealed partial class ResultUIManager
{
    public void StopAutoRetry() => run.Stop();

    public void Exit() => LeaveWith(BattleContext.Display!.ClickExitButton);

    public void Retry()
    {
        if (IsOverForToday()) return;
        run.Resume();
        LeaveWith(BattleContext.Display!.ClickRetryButton);
    }

    /// <summary>Leaves the battle and opens the world map.</summary>
    public void ToMap() => LeaveWith(() => Master.SceneToUIFlow(View.world));

    public void ReturnMain() => LeaveWith(() =>
    {
        Master.IsTombstone = false;
        Master.SceneToUIFlow(View.main);
    });

    /// <summary>Repeats the whole automatic series of battles.</summary>
    public void OnClickOccupyBattle()
    {
        if (IsOverForToday()) return;
        Master.SetLastRetry();
        LeaveWith(BattleContext.Display!.ClickRetryButton);
    }

    /// <summary>Opens the hero screen for the player's hero with the lowest levels, who needs upgrades most.</summary>
    public void OnClickGoHeroView()
    {
        int weakest = GetHeroDataList().MinBy(static hero => hero.Rank + hero.Tech)?.ID ?? 0;
        var lineup = BattleMode.Get(results[^1].kind).Lineup;
        Start(GoTo(View.hero, ILobby.Current.GetHeroViewParameter(weakest, lineup)));
    }

    public void OnClickGoBookView() =>
        Start(GoTo(View.book, ILobby.Current.GetBookViewParameter(BattleMode.Get(results[^1].kind).Page(results[^1]))));

    /// <summary>Handles the back key. Does nothing in power-saving mode, whose dark screen handles the key.</summary>
    public void Back()
    {
        if (!BatterySavingManager.Instance.isSavingMode) Exit();
    }

    public void SaveBattery()
    {
        run.Resume(); // The dark screen shows how much of the series is over.
        BattleContext.Display?.ClickBatterySavingButton();
    }

    public void disableButton(Button button) => button.Usable = false;

    [FixedName] public void disableAllButtion()
    {
        foreach (var button in (ReadOnlySpan<Button>)[startButton, exitButton, homeButton, occupyButton,
            batteryModButton])
            disableButton(button);
    }

    protected override void OnShow()
    {
        Loop.View.HasReducedRate = true;
        Master.BattleRefused += LetChoose;
    }

    protected override void OnHide()
    {
        Loop.View.HasReducedRate = false;
        Master.BattleRefused -= LetChoose;
    }

    /// <summary>Enables the start button again, because the next battle of a series hasn't started.</summary>
    void LetChoose() => startButton.Usable = true;

    /// <summary>
    /// Whether no further battle can start from here. Tells the player why not. The counts of battles that a page from
    /// yesterday knows are no longer true, so the player then begins the new day in the lobby.
    /// </summary>
    bool IsOverForToday()
    {
        if (isOfToday && !UserData.Instance.ValidStandardTime())
        {
            PopupMessage.MSG(null, "", Lang.MSG("TIME_UPDATE"), modal: true, ReturnMain);
            return true;
        }
        bool isOver = Master.IsMaxDailyBattle();
        if (isOver) PopupMessage.MSG(null, "", Lang.MSG("DONT_FELLOWSHIP"), true, null);
        return isOver;
    }

    /// <summary>Stops the automatic repetition, and runs an action in the next frame.</summary>
    void LeaveWith(Action go)
    {
        if (!Accepts()) return;
        StopAutoRetry();
        Start(Next());

        IEnumerator<Wait> Next()
        {
            yield return Wait.Frame;
            go();
        }
    }

    /// <summary>Whether a button press is accepted. Allows at most one per second.</summary>
    internal bool Accepts()
    {
        if (!Master.IsClickAble()) return false;
        Master.LastClickTime = (float)Clock.RealNow;
        return true;
    }

    IEnumerator<Wait> GoTo(View view, string? handOff)
    {
        StopAutoRetry();
        yield return Wait.Seconds(0.5f);
        Master.SceneToUIFlow(view, handOff);
    }
}
