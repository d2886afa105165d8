using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

// Plays the steps of a tutorial one after the other.
public sealed partial class TutorialManager
{
    const float ShortestPause = 0.001f; // Pauses in the table that are not longer than this count as none, in seconds.

    /// <summary>
    /// Real seconds after which a press that should leave the scene, such as the start of a battle, counts as failed.
    /// The player may then press again.
    /// </summary>
    const float PressTimeout = 2;

    /// <summary>Seconds for which the player sees the result of his action before the tutorial goes on.</summary>
    const float ResultSeconds = 0.8f;

    /// <summary>
    /// Seconds for which the player can read a battle result before the guide speaks, in addition to the time in the
    /// step's row.
    /// </summary>
    const float ReadingSeconds = 5;

    Coroutine steps, beginning, trying;

    /// <summary>
    /// Step whose action leaves the scene. The server is told only when the next scene begins to load, because until
    /// then the action may be refused.
    /// </summary>
    TutorialScript? leaving;

    /// <summary>
    /// The step that was last reported to the server. Answers about earlier steps don't continue the tutorial.
    /// </summary>
    public int sendTutorialPacketNumber { get; set; }

    /// <summary>Values for the placeholders in the texts.</summary>
    public string[]? paramList { get; set; }

    public void goTutorialIndex(int id)
    {
        if (isPlay) return;
        if (TutorialScript.GET(id) is not { } row)
        {
            Loop.Log.Warn($"Nobody can explain row {id}: there is none.", this);
            close(immediately: true);
            return;
        }
        if (row.sort == SORT.FIRST_LOGIN && id > TutorialScript.LEAGUE_TUTORIAL_ID && StartFlowManager.Waiting != null)
        {
            close(immediately: true);
            StartFlowManager.Waiting.OpenPatchPopup(); // The lobby that opens afterwards continues with this step.
            return;
        }
        isPlay = true;
        tutorialScript = row;
        trying.Stop();
        reload();
        tutorialCanvas!.Object.Active = true;
        UserData.Instance.UpdateData();
        steps.Stop();
        steps = Start(Play(row));
        if (id == 1) FirebaseAnalytics.Instance.SendTutorial(isComplete: false);
    }

    /// <summary>Starts a tutorial that can be repeated as often as the player asks for it.</summary>
    public void goGuideTutorialSort(SORT sort, string[]? words = null)
    {
        paramList = words;
        goTutorialIndex((int)sort);
    }

    /// <summary>
    /// Queues a tutorial about a first visit. While another tutorial plays, it does nothing: the next visit queues it
    /// then.
    /// </summary>
    public void CheckEventTutorial(SORT sort)
    {
        if (isPlayTutorial() || isCompleteTutorialSort(sort)) return;
        var waiting = (tutorialInfo ??= new()).play_tutorial;
        if (!waiting.Contains((int)sort)) waiting.Add((int)sort);
    }

    /// <summary>Starts the queued tutorial with the lowest number, once the first day's tutorial is over.</summary>
    public void goEventTutorial()
    {
        if (isPlayTutorial() || !GameMaster.Instance.isLoadingComplete || !IsFirstLoginTutorialEnd()
            || getActiveTutorialID() is not (> 0 and var id))
        {
            return;
        }
        if (BatterySavingManager.Instance.isSavingMode) BatterySavingManager.Instance.SetMode(false);
        paramList = null;
        goTutorialIndex(id);
    }

    /// <summary>
    /// Runs and reports the action of the current step. Called when the player has done what the step asks for.
    /// </summary>
    public void goNext()
    {
        if (tutorialScript is not { } row || leaving != null) return;
        if (!TutorialActions.LeadsAway(row.select))
        {
            TutorialActions.Do(row);
            if (!LetsTry) ReportStep(row);
            return;
        }
        (isPause, leaving) = (true, row);
        steps.Stop();
        // The other actions start a battle, which calls AskAgain itself if it doesn't begin.
        if (row.select is SELECT.BATTLE_RESULT_MAIN or SELECT.BATTLE_RESULT_EXIT) steps = Start(AskAgain(row));
        TutorialActions.Do(row);
    }

    /// <summary>
    /// Continues with the next step. Call this when the event for which the tutorial has waited has happened.
    /// </summary>
    public void goTutorialNext()
    {
        isPause = isPlay = false;
        if (tutorialScript is { next_Id: > 0 and var next }) goTutorialIndex(next);
    }

    /// <summary>
    /// Hides the tutorial while another element needs the whole screen. Call <see cref="goTutorialNext"/> to continue.
    /// </summary>
    public void Suspend()
    {
        isPause = true;
        close(immediately: false);
    }

    /// <summary>Skips to the next step that can't be skipped. Returns false if there is none.</summary>
    public bool goSkip()
    {
        if (tutorialScript is not { } row) return false;
        SoundManager.instance.PlayUILoopSoundStop();
        if (!row.IsGuideTutorial())
        {
            TutorialSkip.Request(row.tutorial_Id);
            return true;
        }
        var to = TutorialScript.GET(row.next_Id);
        while (to is { skip: SKIP.PASS }) to = TutorialScript.GET(to.next_Id);
        if (to == null) return false;
        isPlay = false;
        SetActiveTutorialID(row.tutorial_Id, to.tutorial_Id);
        goTutorialIndex(to.tutorial_Id);
        return true;
    }

    /// <summary>
    /// Whether the tutorial waits until the player has tried something himself, such as moving a hero.
    /// </summary>
    public bool LetsTry => !trying.Ended;

    /// <summary>
    /// Hides the tutorial until the player has tried something himself, then continues with the next step. If he leaves
    /// the screen instead, the tutorial ends.
    /// </summary>
    public void WaitForPlayer(Func<bool> isDone, Func<bool> isLeft)
    {
        if (!IsShown || tutorialScript is not { next_Id: > 0 and var next }) return;
        close(immediately: false);
        trying = Start(Try());

        IEnumerator<Wait> Try()
        {
            yield return Wait.Until(() => isDone() || isLeft());
            if (!isDone()) yield break;
            yield return Wait.Seconds(ResultSeconds);
            // Delayed, because it stops this coroutine.
            After(0, () => { if (!isPlayTutorial()) goTutorialIndex(next); });
        }
    }

    public void close(bool immediately)
    {
        steps.Stop();
        if (IsShown) tutorialCanvas!.close(immediately);
        isPlay = false;
    }

    /// <summary>Creates the canvas if there is none, for example after a change of scene.</summary>
    public void reload()
    {
        if (tutorialCanvas != null) return;
        tutorialCanvas = Resources.Load<SceneObject>("TutorialCanvas")!.Copy(Object).Get<TutorialCanvas>()!;
    }

    /// <summary>
    /// Continues with the next step, which the server has named in its answer to the reported one (told).
    /// </summary>
    internal void Follow(int told, int next)
    {
        if (next == LAST_TUTORIAL_ID)
        {
            EndDay();
            TutorialPlay.Request(next, 0, null);
        }
        else if (next == 0)
        {
            if (TutorialScript.GET(told) is { sort: not SORT.FIRST_LOGIN } visit) EndTutorial(visit);
        }
        else
        {
            SetActiveTutorialID(told, next);
            if (!isPause && next != told && sendTutorialPacketNumber == told) goTutorialIndex(next);
        }
    }

    /// <summary>Ends the first day's tutorial, because the player has finished or skipped it.</summary>
    internal void EndDay()
    {
        close(immediately: true);
        isPause = false;
        FirebaseAnalytics.Instance.SendTutorial(isComplete: true);
        EndTutorialLogin();
        DailyPopupQueue.ScheduleMissed();
        if (UIViewManager.IsOpen && UIViewManager.Instance.IsMain()) DailyPopupQueue.ShowMissed();
    }

    /// <summary>
    /// Handles the back key while a step is shown. It answers a text like a touch, and presses the highlighted button
    /// if that leads back. If another touch is asked for, it ends the explanation. From a lesson it leads back to the
    /// list of lessons, where it can be repeated. Returns false in the first day's tutorial, where the game asks
    /// whether to quit.
    /// </summary>
    internal bool HandleBack()
    {
        if (!IsShown || tutorialScript is not { } row) return false;
        var canvas = tutorialCanvas!;
        if (PopupManager.Instance.IsAnyAbove(canvas.Object.Get<Canvas>()!.Order)) PopupManager.Instance.ClosePopup();
        else if (!canvas.ClickPoint.Object.Active) canvas.clickCanvas();
        else if (TutorialActions.LeadsBack(row.select)) canvas.clickLight();
        else if (row.sort == SORT.FIRST_LOGIN) return false;
        else if (!row.IsGuideTutorial()) canvas.OnClickSkipButton();
        else
        {
            close(immediately: true);
            if (PopupManager.Instance.ClosePopup()) return true;
            if (ClickSchoolScript.GET(row.sort) is not { } lesson) ILobby.Current.HandleBack();
            else if (UIViewManager.Instance.NowView() != View.click_school)
                UIViewManager.Instance.GoView(View.click_school, ClickSchoolView.BuildInitData(lesson.id));
        }
        return true;
    }

    IEnumerator<Wait> Play(TutorialScript row)
    {
        tutorialCanvas!.Clear(staysDark: row.IsAlhaPanel());
        bool isResult = row.select is SELECT.BATTLE_RESULT_MAIN or SELECT.BATTLE_RESULT_EXIT;
        float pause = row.screen_before_time + (isResult ? ReadingSeconds : 0);
        if (pause > ShortestPause) yield return Wait.For(tutorialCanvas.LetRead(pause, isNewPage: isResult));
        yield return Wait.Until(TutorialScreens.IsReached);
        if (row.left_hero != 0) tutorialCanvas.close(immediately: false); // The hero selection needs the whole screen.
        TutorialScreens.OpenScreenOf(row);
        yield return Wait.Until(TutorialScreens.IsReached);
        if (row.screen_after_time > ShortestPause)
        {
            tutorialCanvas.Clear(staysDark: false);
            yield return Wait.Seconds(row.screen_after_time);
        }
        if (row.tutorial_Id == LAST_TUTORIAL_ID && row.description == "0") close(immediately: false);
        else if (row.left_hero != 0)
        {
            close(immediately: true);
            isPause = true;
            TutorialPlay.Request(row.tutorial_Id, 0, null);
        }
        else tutorialCanvas.setTutorial(row, paramList);
    }

    void ReportStep(TutorialScript row)
    {
        SetActiveTutorialID(row.tutorial_Id, row.next_Id);
        if (!row.IsGuideTutorial()) TutorialPlay.Request(row.tutorial_Id, 0, null);
        if (row.next_Id == 0) close(immediately: false);
        else if (row.IsGuideTutorial()) goTutorialIndex(row.next_Id);
    }

    /// <summary>Repeats the step after some seconds.</summary>
    IEnumerator<Wait> AskAgain(TutorialScript row)
    {
        yield return Wait.RealSeconds(PressTimeout);
        StayOn(row);
    }

    /// <summary>Shows the current step again if the battle that it should start doesn't begin.</summary>
    internal void AskAgain()
    {
        if (leaving is { } row) StayOn(row);
    }

    /// <summary>Shows a step again, because its action has not left the scene.</summary>
    void StayOn(TutorialScript row)
    {
        if (leaving != row) return;
        leaving = null;
        isPause = isPlay = false;
        goTutorialIndex(row.tutorial_Id);
    }

    internal void LeaveScene()
    {
        close(immediately: true);
        if (leaving is not { } row) return;
        leaving = null;
        ReportStep(row);
    }

    /// <summary>Returns the step with which the tutorial continues when the lobby opens; 0 for none.</summary>
    int Due()
    {
        int due = IsFirstLoginTutorialEnd() ? 0 : getActiveTutorialID();
        if (isPause && tutorialScript is { left_hero: 0, next_Id: var next }) due = next;
        while (TutorialScript.GET(due) is { replay_Id: > 0 and var earlier }) due = earlier;
        return due;
    }

    internal void ContinueInScene()
    {
        int due = Due();
        isPause = isPlay = false;
        if (due > 0) goTutorialIndex(due);
        else if (beginning.Ended) beginning = Start(BeginWaiting());
    }

    /// <summary>
    /// Shows the first step while the loading screen still covers the lobby, so that the player never sees the lobby
    /// without it.
    /// </summary>
    internal void PrepareScene() => Start(SetScene());

    /// <summary>Whether the tutorial continues on the main screen when the lobby opens.</summary>
    internal bool ContinuesOnMain => TutorialScript.GET(Due())?.background_Number == BACKGROUND.MAIN;

    /// <summary>Prepares the screen for the next step.</summary>
    IEnumerator<Wait> SetScene()
    {
        yield return Wait.Frame;
        yield return Wait.Until(TutorialScreens.IsReached);
        if (TutorialScript.GET(Due()) is { } row) TutorialScreens.OpenScreenOf(row);
    }

    /// <summary>Starts a tutorial, or queues it if it is about a first visit.</summary>
    internal void Want(SORT sort)
    {
        if (isPlayTutorial() || TutorialScript.GET_SORT(sort) is not { } row) return;
        if (row.IsGuideTutorial()) goGuideTutorialSort(sort);
        else
        {
            CheckEventTutorial(sort);
            if (beginning.Ended) beginning = Start(BeginWaiting());
        }
    }

    /// <summary>
    /// Starts the queued tutorials as soon as no scene is loading, no screen is changing and no reward is shown.
    /// </summary>
    IEnumerator<Wait> BeginWaiting()
    {
        yield return Wait.Frame;
        yield return Wait.Until(() =>
            GameMaster.Instance.isLoadingComplete && TutorialScreens.IsReached() && !WorldView.IsPainting
            && !PopupReward.IsOn());
        goEventTutorial();
    }

    internal static void Register() => Game.Net.Http.TestLogin.StateFilled += login => setTutorialInfo(login.tutorial);
}
