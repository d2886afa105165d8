/*
 * Forwards calls from battle code to the lobby's views, popups, tutorial and statistics. The class
 * has no fields: everything it reads or changes lives in singletons and static members, which
 * LobbyStartup.Begin resets before it registers an instance. A scene change passes through
 * OnSceneLoadStarted and then OnSceneLoaded, which does most of its work only for the lobby scene,
 * UIFLOW.
 */
using static Fablemarch.Battle.GameMaster;

namespace Fablemarch.Lobby;

/// <summary>
/// Implementation of the interface through which battle code calls the lobby. The battle project can't reference the
/// lobby project.
/// </summary>
public class LobbyService : ILobby
{
    public virtual bool HandleBack()
    {
        if (!UIViewManager.IsOpen) return false;
        // The main view has nothing to go back to. While a view change is running, the button
        // counts as handled and the menu isn't touched; otherwise RollUp decides.
        if (UIViewManager.Instance.IsMain()) return UIViewManager.Instance.IsChangingView() || MoreMenu.RollUp();
        UIViewManager.Instance.GoBack();
        return true;
    }

    public void OpenView(View view, string? initData)
    {
        if (!GameMaster.Instance.isLoadingComplete)
        {
            // The tutorial would leave any other screen at once, while the loading screen already uncovers it.
            if (TutorialManager.Instance.ContinuesOnMain) (view, initData) = (View.main, null);
            TutorialManager.Instance.PrepareScene();
        }
        // Without an open view manager the request is dropped, not kept for later.
        if (UIViewManager.IsOpen) UIViewManager.Instance.Enter(view, initData);
    }

    /// <summary>
    /// Only the world view uses the page, which must be the name of a WorldView.View, or Enum.Parse
    /// throws. The guarded clan case must precede the plain one, which covers all other rows.
    /// </summary>
    public string GetViewParameter(View view, string page, int row) => view switch
    {
        View.world => WorldView.BuildInitData(Enum.Parse<WorldView.View>(page), -1),
        View.click_school => ClickSchoolView.BuildInitData(row),
        View.weekly_reward => WeeklyRewardView.BuildInitData(row, 1, 0),
        View.clan when row == (int)LineupManager.KIND.FRIENDLY =>
            ClanView.BuildInitData(ClanView.CLAN_VIEW_TYPE.FRIENDLY),
        View.clan => ClanView.BuildInitData(ClanView.CLAN_VIEW_TYPE.NONE),
        _ => throw new ArgumentException($"The view '{view}' has no parameter for jumps.", nameof(view)),
    };

    public string GetHeroViewParameter(int heroId, LineupManager.KIND lineup) =>
        HeroBookView.BuildInitData(heroId, lineup, main_to_hero: false);

    public string GetBookViewParameter(LineupRankingPage page) =>
        BookView.BuildInitData(page.Book, (int)BookAnalyticsPanel.Category.Lineup, page.First, page.Second);

    public virtual string GetStageProgress(StageDataScript stage, int subStage) =>
        WorldStage.GetStageProgress(stage, subStage);

    /// <summary>
    /// OfType leaves out null entries, so an index in the result needn't match a position in the
    /// lineup.
    /// </summary>
    public string[] GetStageEnemies(StageDataScript stage) =>
        [.. HeroLineupController.GetWorldEnemys(stage).OfType<string>()];

    public void ShowMatchResult(Action show)
    {
        // A waiting start flow receives the callback instead of having it called here.
        if (StartFlowManager.Waiting != null) StartFlowManager.Waiting.ConnectPatchAfterLeague(show);
        else show();
    }

    public virtual void LockWorldMap(bool isLocked) => WorldStageInfo.IsEnableDrag = !isLocked;

    public void ToggleChatWindow() => ChattingPopupManager.Instance.ToggleChattingPanel();

    public void CloseChatWindow() => ChattingPopupManager.Instance.CloseChattingPanel();

    public void MoveChatToast(SceneObject? panel) => ChattingPopupManager.Instance.SetAlramPanel(panel);

    public void OnChallengeStarted(int stageId, int step) =>
        FirebaseAnalytics.Instance.SendWorldChallengePlay(stageId, step);

    /// <summary>
    /// For CONQUEST, CategoryOf reads BattleMode.Current, so the mode must be set before this call.
    /// LEAGUE, for example, gives game_league directly.
    /// </summary>
    public void OnHeroFielded(LineupManager.KIND lineup, HeroData hero) =>
        FirebaseAnalytics.Instance.SendBattleEvent(FirebaseAnalytics.CategoryOf(lineup), hero);

    public void OnSceneLoadStarted(SceneType scene)
    {
        PackRollback.OnSceneLoadStarted(scene);
        // A STAGE scene that is neither watched nor part of a tutorial sets fighting to true;
        // UIFLOW always sets it to false.
        FirebaseAnalytics.Instance.SendView(scene.Name(), "1");
        // The tutorial repeats its battles, and a conquest goes on after a new start.
        PopupAlarmManager.Instance.SetFighting(scene is not (SceneType.UIFLOW or SceneType.CONQUEST)
            && !GameMaster.Instance.IsWatching && !TutorialManager.Instance.isPlayTutorial());
        TutorialManager.Instance.LeaveScene();
        DailyPopupQueue.Leave();
    }

    public void OnSceneLoaded(SceneType scene)
    {
        PackRollback.OnSceneLoaded(scene);
        // PackRollback hears of every loaded scene, but the steps below belong to the lobby alone.
        if (scene != SceneType.UIFLOW) return;
        // Draws the portraits of the bosses on the map and of all heroes before the player sees them. The book shows
        // the heroes in their own clothes. They come before the costumes, because it shows all of them at once.
        Portraits.Of(Loop.Current).Expect(
        [
            .. from stage in StageDataScript.GET_LIST()
               let boss = StageUnitScript.GET(stage.BossName)
               where boss != null
               select boss.template,
            .. HeroData.HEROES_LIST.Select(static hero => hero.UNIT_SCRIPT.template),
            .. HeroData.HEROES_LIST.Select(static hero => hero.GetFace()),
        ]);
        FirebasePush.ShowWaiting();
        // Repeated calls at each return to the lobby are harmless, because Init returns early once
        // it has run while signed in.
        GooglePlayManager.Instance.Init();
        RevealQueue.WhenDone(TutorialManager.Instance.ContinueInScene);
        // The method group binds TopPanel.Instance now, not when the queue is done, so the panel
        // must already exist here.
        if (TopPanel.IsThere) RevealQueue.WhenDone(TopPanel.Instance.CheckNotice);
    }

    public void OnBattleRefused() => TutorialManager.Instance.AskAgain();

    public void OnResultScreenCreated(ResultUIManager result)
    {
        BattleEndHooks.Register(result);
        // Subscribes anew for each result screen, since the event belongs to that instance. A
        // tutorial that isn't paused is left where it is.
        result.TutorialContinues += static () =>
        {
            if (TutorialManager.Instance.isPause) TutorialManager.Instance.goTutorialNext();
        };
    }
}
