using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

// How one row follows another.
public sealed partial class TutorialManager
{
    const float Shortest = 0.001f;

    /// <summary>A press that leads nowhere for so long leads nowhere: the player may press again. In real seconds.</summary>
    const float LongestPress = 2;

    /// <summary>The player looks at what he has done, before anybody speaks of it.</summary>
    const float Look = 0.8f;

    Coroutine steps, beginning, trying;

    /// <summary>Its press leads into another scene. It is told of as soon as that begins to load: until then it may be refused.</summary>
    TutorialScript? leaving;

    /// <summary>The row that the server was told of last: only the answer to that one leads on.</summary>
    public int sendTutorialPacketNumber { get; set; }

    /// <summary>What stands in the places of the texts.</summary>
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
            StartFlowManager.Waiting.OpenPatchPopup(); // The lobby that follows takes the row up.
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

    /// <summary>A help, as often as one asks.</summary>
    public void goGuideTutorialSort(SORT sort, string[]? words = null)
    {
        paramList = words;
        goTutorialIndex((int)sort);
    }

    /// <summary>A first visit waits for its turn, unless somebody speaks just now: then the next visit asks again.</summary>
    public void CheckEventTutorial(SORT sort)
    {
        if (isPlayTutorial() || isCompleteTutorialSort(sort)) return;
        var waiting = (tutorialInfo ??= new()).play_tutorial;
        if (!waiting.Contains((int)sort)) waiting.Add((int)sort);
    }

    /// <summary>The lowest that waits is explained, once the first day is over.</summary>
    public void goEventTutorial()
    {
        if (isPlayTutorial() || !GameMaster.Instance.isLoadingComplete || !IsFirstLoginTutorialEnd() || getActiveTutorialID() is not (> 0 and var id)) return;
        if (BatterySavingManager.Instance.isSavingMode) BatterySavingManager.Instance.SetMode(false);
        paramList = null;
        goTutorialIndex(id);
    }

    /// <summary>The player has done what the row asks for.</summary>
    public void goNext()
    {
        if (tutorialScript is not { } row || leaving != null) return;
        if (!TutorialActions.LeadsAway(row.select))
        {
            TutorialActions.Do(row);
            if (!LetsTry) Tell(row);
            return;
        }
        (isPause, leaving) = (true, row);
        steps.Stop();
        if (row.select is SELECT.BATTLE_RESULT_MAIN or SELECT.BATTLE_RESULT_EXIT) steps = Start(AskAgain(row)); // A battle says itself when it does not begin.
        TutorialActions.Do(row);
    }

    /// <summary>What the lesson has waited for is there.</summary>
    public void goTutorialNext()
    {
        isPause = isPlay = false;
        if (tutorialScript is { next_Id: > 0 and var next }) goTutorialIndex(next);
    }

    /// <summary>Something is shown that wants the whole screen: it calls <see cref="goTutorialNext"/> when it is over.</summary>
    public void Suspend()
    {
        isPause = true;
        close(immediately: false);
    }

    /// <summary>Answers whether there is anything to skip to.</summary>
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

    /// <summary>A lesson waits for what the player does himself.</summary>
    public bool LetsTry => !trying.Ended;

    /// <summary>Nobody speaks while the player tries it himself; then the lesson goes on. It ends where he leaves the place instead.</summary>
    public void WaitForPlayer(Func<bool> isDone, Func<bool> isLeft)
    {
        if (!IsShown || tutorialScript is not { next_Id: > 0 and var next }) return;
        close(immediately: false);
        trying = Start(Try());

        IEnumerator<Wait> Try()
        {
            yield return Wait.Until(() => isDone() || isLeft());
            if (!isDone()) yield break;
            yield return Wait.Seconds(Look);
            After(0, () => { if (!isPlayTutorial()) goTutorialIndex(next); }); // It stops this.
        }
    }

    public void close(bool immediately)
    {
        steps.Stop();
        if (IsShown) tutorialCanvas!.close(immediately);
        isPlay = false;
    }

    /// <summary>Whatever is shown begins anew, as after a change of scene.</summary>
    public void reload()
    {
        if (tutorialCanvas != null) return;
        tutorialCanvas = Resources.Load<SceneObject>("TutorialCanvas")!.Copy(Object).Get<TutorialCanvas>()!;
    }

    /// <summary>The server names what follows the row that it was told of.</summary>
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

    /// <summary>The player knows his way now, or wants to find it himself.</summary>
    internal void EndDay()
    {
        close(immediately: true);
        isPause = false;
        FirebaseAnalytics.Instance.SendTutorial(isComplete: true);
        EndTutorialLogin();
        DailyPopupQueue.ScheduleMissed();
        if (UIViewManager.IsOpen && UIViewManager.Instance.IsMain()) DailyPopupQueue.ShowMissed();
    }

    /// <summary>The first day asks whether to quit: there a touch too many loses what is said only once.</summary>
    internal bool HandleBack()
    {
        if (!IsShown || tutorialScript is not { sort: not SORT.FIRST_LOGIN } || tutorialCanvas!.ClickPoint.Object.Active) return false;
        tutorialCanvas.clickCanvas();
        return true;
    }

    IEnumerator<Wait> Play(TutorialScript row)
    {
        tutorialCanvas!.Clear(staysDark: row.IsAlhaPanel());
        if (row.screen_before_time > Shortest) yield return Wait.Seconds(row.screen_before_time);
        yield return Wait.Until(TutorialScreens.IsReached);
        if (row.left_hero != 0) tutorialCanvas.close(immediately: false); // The book has the screen for itself.
        TutorialScreens.Go(row);
        yield return Wait.Until(TutorialScreens.IsReached);
        if (row.screen_after_time > Shortest)
        {
            tutorialCanvas.Clear(staysDark: false);
            yield return Wait.Seconds(row.screen_after_time);
        }
        if (row.select is SELECT.BATTLE_RESULT_MAIN or SELECT.BATTLE_RESULT_EXIT) yield return Wait.For(tutorialCanvas.LetRead());
        if (row.tutorial_Id == LAST_TUTORIAL_ID && row.description == "0") close(immediately: false);
        else if (row.left_hero != 0)
        {
            close(immediately: true);
            isPause = true;
            TutorialPlay.Request(row.tutorial_Id, 0, null);
        }
        else tutorialCanvas.setTutorial(row, paramList);
    }

    void Tell(TutorialScript row)
    {
        SetActiveTutorialID(row.tutorial_Id, row.next_Id);
        if (!row.IsGuideTutorial()) TutorialPlay.Request(row.tutorial_Id, 0, null);
        if (row.next_Id == 0) close(immediately: false);
        else if (row.IsGuideTutorial()) goTutorialIndex(row.next_Id);
    }

    IEnumerator<Wait> AskAgain(TutorialScript row)
    {
        yield return Wait.RealSeconds(LongestPress);
        StayOn(row);
    }

    /// <summary>The battle that the row has led to does not begin: the row is shown again.</summary>
    internal void AskAgain()
    {
        if (leaving is { } row) StayOn(row);
    }

    /// <summary>The press has led nowhere: the row is asked for again.</summary>
    void StayOn(TutorialScript row)
    {
        if (leaving != row) return;
        leaving = null;
        isPause = isPlay = false;
        goTutorialIndex(row.tutorial_Id);
    }

    internal void Leave()
    {
        close(immediately: true);
        if (leaving is not { } row) return;
        leaving = null;
        Tell(row);
    }

    /// <summary>A lobby has opened: the lesson goes on where it waited. What has no screen of its own begins a little earlier.</summary>
    int Due()
    {
        int due = isPause && tutorialScript is { left_hero: 0, next_Id: var next } ? next : IsFirstLoginTutorialEnd() ? 0 : getActiveTutorialID();
        while (TutorialScript.GET(due) is { replay_Id: > 0 and var earlier }) due = earlier;
        return due;
    }

    internal void Arrive()
    {
        int due = Due();
        isPause = isPlay = false;
        if (due > 0) goTutorialIndex(due);
        else if (beginning.Ended) beginning = Start(BeginWaiting());
    }

    /// <summary>Behind the loading screen, so that nobody sees the square before it is lit.</summary>
    internal void PrepareScene() => Start(SetScene());

    IEnumerator<Wait> SetScene()
    {
        yield return Wait.Frame;
        yield return Wait.Until(TutorialScreens.IsReached);
        if (TutorialScript.GET(Due()) is { left_hero: 0 } row) TutorialScreens.Go(row);
    }

    /// <summary>Explains a place or answers a question.</summary>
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

    /// <summary>All that is new here has been asked for by then, nothing moves any more, and nobody looks at what he has just been given.</summary>
    IEnumerator<Wait> BeginWaiting()
    {
        yield return Wait.Frame;
        yield return Wait.Until(() =>
            GameMaster.Instance.isLoadingComplete && TutorialScreens.IsReached() && !WorldView.IsPainting && !PopupReward.IsOn());
        goEventTutorial();
    }

    internal static void Register() => Game.Net.Http.TestLogin.StateFilled += login => setTutorialInfo(login.tutorial);
}
