using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Shows notifications about what has become ready, such as missions or research, each only once per account. They
/// appear only on the lobby's main screen, at most one during each visit to it.
/// </summary>
public sealed partial class PopupAlarmManager : Singleton<PopupAlarmManager>
{
    /// <summary>Seconds to wait before a check, so that several changes cause only one.</summary>
    const float CheckDelay = 0.3f;

    /// <summary>
    /// Offset of notifications on the lobby's main screen, where they must cover no button and no face.
    /// </summary>
    internal static readonly Vector2 OffsetOnMainScreen = new(0, -304);

    /// <summary>Real seconds for which a notification must be visible to count as read.</summary>
    const float ReadSeconds = 2;

    string fileName = "";
    AlarmData alarmData = new();
    ShowData? NowShowData, told;
    PopupAlarm? shown;
    double shownAt;

    /// <summary>Whether a notification has appeared since the player came to the lobby's main screen.</summary>
    bool hasShownDuringVisit;

    /// <summary>
    /// Whether a notification can appear: the player is on the lobby's main screen, and nothing else is shown or
    /// loading.
    /// </summary>
    internal static bool HasRoom =>
        IsMainScreenOpen && !TutorialManager.Instance.isPlayTutorial() && !DailyPopupQueue.IsOn && !MoreMenu.IsOut
        && !PopupManager.Instance.IsAnyOpen;

    static bool IsMainScreenOpen =>
        GameMaster.Instance.isLoadingComplete
        && UIViewManager.IsOpen && UIViewManager.Instance.IsMain() && !UIViewManager.Instance.IsChangingView();

    /// <summary>The notification on the main screen; null if there is none.</summary>
    internal SceneObject? Notification => shown.OrNull()?.Object;

    /// <summary>Whether news will be announced as soon as there is room.</summary>
    internal bool HasNews => NowShowData != null && !hasShownDuringVisit;

    public void PushStage(int progress, int stageId)
    {
        if (NowShowData is { } waiting && OpensWarIsland(waiting)) return;
        // Resets what the replaced news was about, so that it is announced again afterwards.
        if (NowShowData?.kind == KIND.LETTER) alarmData.letters = 0;
        if (NowShowData?.kind == KIND.BOND) alarmData.sync = 0;
        NowShowData = new(KIND.STAGE, stageId, progress);
    }

    public void PushWorldMission(WorldMissionScript.Npc npc)
    {
        if (npc != WorldMissionScript.Npc.NONE) NowShowData ??= new(KIND.WORLD_MISSION, (int)npc);
    }

    /// <summary>Announces a new item if it is better than the current one of the hero whom it suits best.</summary>
    public void PushWeapon(ItemScript item)
    {
        if (EquipmentAdvice.BestHeroFor(item) is { } hero && EquipmentAdvice.WouldImprove(hero, item))
            NowShowData ??= new(KIND.WEAPON, hero.ID, item.ID);
    }

    public void PushMission()
    {
        for (int place = 0; place < UserRecord.MISSION_MAX; place++)
            if (UserRecord.Instance.IsMissionReward(place) && !UserRecord.Instance.IsCompletedMission(place))
                Push(KIND.MISSION, UserRecord.Instance.GetMission(place)!.ID);
    }

    public void PushResearch()
    {
        foreach (var research in ResearchScript.GET_DICTIONARY().Values)
            if (!UserRecord.Instance.IsCompleteResearch(research.ID) && research.isMeetCondition())
                Push(KIND.RESEARCH, research.ID);
    }

    public void PushClickSchool()
    {
        foreach (var lesson in ClickSchoolScript.GET_LIST())
            if (!UserRecord.Instance.IsAlreadyRewardSchool(lesson.id) && !lesson.IsGuideTutorialType()
                && lesson.IsOpen() && lesson.IsComplete())
            {
                Push(KIND.CLICK_SCHOOL, lesson.id);
            }
    }

    /// <summary>
    /// Announces new mails once, however many there are. Mails that the player leaves unopened are not announced again.
    /// </summary>
    public void PushLetters()
    {
        int count = UIDataManager.Instance.messageCount;
        if (count > alarmData.letters && NowShowData != null) return; // The mails are announced after the waiting news.
        if (count > alarmData.letters) NowShowData = new(KIND.LETTER, 0);
        alarmData.letters = count;
    }

    /// <summary>
    /// Announces what the first step of the player's sync rate (overall progress) has unlocked. Tutorials explain the
    /// later steps.
    /// </summary>
    public void PushSync()
    {
        int step = UserData.Instance.GetSyncIndex();
        if (step > alarmData.sync && NowShowData != null) return; // The step is announced after the waiting news.
        if (step == 1 && alarmData.sync == 0) NowShowData = new(KIND.BOND, UserData.SYNC_RATE[step]);
        alarmData.sync = step;
    }

    /// <summary>
    /// Announces the weekly reward, except in the first hour of Monday: the server is then still counting the ranking.
    /// </summary>
    public void PushWeeklyReward()
    {
        var now = ServerTime.Now;
        if (now is { DayOfWeek: DayOfWeek.Monday, Hour: 0 }) return;
        Push(KIND.WEEKLY_REWARD, Number(now.AddDays((7 - (int)now.DayOfWeek) % 7), "yyMMdd"));
    }

    public void PushMonthlyReward()
    {
        if (ServerTime.Now is not { Day: 1, Hour: 0 } and var now)
            Push(KIND.MONTHLY_REWARD, Number(now, "yyMM"));
    }

    /// <summary>
    /// Remembers on this device whether a battle is open, so that the player is told if the game is closed during it.
    /// </summary>
    internal void SetFighting(bool isFighting)
    {
        if (NowShowData?.kind == KIND.BROKEN_BATTLE)
        {
            if (!isFighting) return; // The player hasn't been told yet.
            NowShowData = null; // The news was about an earlier battle.
        }
        if (alarmData.isFighting == isFighting) return;
        alarmData.isFighting = isFighting;
        Save();
    }

    /// <summary>
    /// Announces that the game was closed during a battle, if its result isn't on the device either.
    /// </summary>
    void PushBrokenBattle()
    {
        if (!alarmData.isFighting) return;
        if (UnsentResult.Exists) SetFighting(false);
        else NowShowData = new(KIND.BROKEN_BATTLE, 0);
    }

    /// <summary>Checks missions, research, mails and other subjects, and announces what has become ready.</summary>
    public void Check()
    {
        PushClickSchool();
        PushResearch();
        PushMission();
        PushLetters();
        PushSync();
    }

    /// <summary>
    /// Stores which buttons of <see cref="MoreMenu"/> have a badge. Returns true if the player doesn't know of one of
    /// these badges yet.
    /// </summary>
    internal bool UpdateMenuBadges(List<string> badges)
    {
        bool isNew = badges.Exists(badge => !alarmData.menuBadges.Contains(badge));
        bool isChanged = isNew || badges.Count != alarmData.menuBadges.Count;
        alarmData.menuBadges = badges;
        if (isChanged) Save();
        return isNew;
    }

    protected override void OnCreate()
    {
        fileName = $"Alarm{SettingManager.Instance.GetUserCode()}.json";
        BackedUpTextFile.Read(fileName, text => alarmData = LocalJson.Read<AlarmData>(text));
    }

    protected override void OnFrame()
    {
        if (!UIViewManager.IsOpen || !UIViewManager.Instance.IsMain() || !GameMaster.Instance.isLoadingComplete)
            hasShownDuringVisit = false;
        if (NowShowData != null && IsSeen(NowShowData)) NowShowData = null;
        if (!HasRoom) TakeBack();
        else if (NowShowData is { } news && !hasShownDuringVisit && !PopupAlarm.IsAnyShown) Show(news);
    }

    /// <summary>
    /// Checks once more after all controls, so that no picture shows the notification over what has just opened.
    /// </summary>
    protected override void OnLate()
    {
        if (!HasRoom) TakeBack();
    }

    void Show(ShowData news)
    {
        NowShowData = null;
        told = news;
        // The menu needn't open for the same mails.
        if (news.kind == KIND.LETTER && !alarmData.menuBadges.Contains("Message"))
            alarmData.menuBadges.Add("Message");
        if (news.kind == KIND.BROKEN_BATTLE) alarmData.isFighting = false;
        shownAt = Clock.RealNow;
        if (TextOf(news) is { } text)
        {
            shown = PopupAlarm.SHOW(null, text.Title, text.Desc, isOkButton: true, () => Go(news));
            if (news.kind == KIND.BROKEN_BATTLE) shown.ButtonText = Lang.MSG("Ok"); // No page belongs to this news.
            shown.Rect.Offset += OffsetOnMainScreen;
            shown.TakeTaps(); // Players touch the letter carrier to get their mail.
            hasShownDuringVisit = true;
        }
        // The news is out of date. When the reward is ready again, it is announced once more.
        else AnnouncedOf(news.kind)?.Remove(news.data1);
        Save();
        CheckSoon(); // Finds news that was held back by this one.
    }

    /// <summary>
    /// Removes the notification because another element needs the screen. If it was hardly visible, it is announced
    /// again during the next visit.
    /// </summary>
    void TakeBack()
    {
        if (told == null || (UIViewManager.IsOpen && UIViewManager.Instance.IsLoading)) return;
        // The picture of the main screen, which still turns like a page, includes the notification.
        if (shown != null && UIViewManager.IsOpen && !UIViewManager.Instance.IsMain()) shown.Object.Destroy();
        // The panel must get all touches at once.
        else if (shown != null && (!IsMainScreenOpen || PopupManager.Instance.IsAnyOpen))
            Afterimage.FadeAndDestroy(shown.Object, front: PopupManager.Instance.Newest.OrNull()?.Object);
        else if (shown != null && Loop.Current.Scenes.Get<MoreMenu>() is { ETCContents.Active: true } menu)
            Afterimage.FadeAndDestroy(shown.Object, front: menu.ETCContents);
        else if (shown != null) shown.Leave();
        if (Clock.RealNow - shownAt < ReadSeconds) NowShowData ??= told;
        told = null;
    }

    static int Number(DateTime date, string format) =>
        int.Parse(date.ToString(format, CultureInfo.InvariantCulture), CultureInfo.InvariantCulture);

    void Push(KIND kind, int id)
    {
        var announced = AnnouncedOf(kind)!;
        // Waiting news isn't replaced. The next check finds this news again.
        if (announced.Contains(id) || IsToldOnce(NowShowData)) return;
        announced.Add(id);
        NowShowData = new(kind, id);
    }

    /// <summary>Returns the list of announced news of a kind; null if the kind has none.</summary>
    List<int>? AnnouncedOf(KIND kind) => kind switch
    {
        KIND.MISSION => alarmData.missionList,
        KIND.RESEARCH => alarmData.researchList,
        KIND.CLICK_SCHOOL => alarmData.clickSchoolList,
        KIND.WEEKLY_REWARD => alarmData.weeklyRewardList,
        KIND.MONTHLY_REWARD => alarmData.monthlyRewardList,
        _ => null,
    };

    void Save() => BackedUpTextFile.Write(fileName, LocalJson.Write(alarmData) + "\n");

    void BeginDay(double end)
    {
        if (alarmData.RecodeMissionTime == end) return;
        alarmData.RecodeMissionTime = end;
        alarmData.missionList.Clear();
    }

    void CheckSoon()
    {
        if (!IsPending(Check)) After(CheckDelay, Check);
    }

    internal static void Register()
    {
        static void LookIfIn()
        {
            if (RecordManager.Instance.isLoginComplete) Instance.CheckSoon();
        }
        UserData.StandardTimeUpdated += end => Instance.BeginDay(end);
        UserData.OnUpdateDataEvent += _ => LookIfIn();
        UserRecord.UpdateMissionAction += LookIfIn;
        UIDataManager.MessageCountChangeEvent += LookIfIn;
        TestLogin.StateFilled += _ => Instance.PushBrokenBattle();
        BattleEndHandler.Reported += _ => Instance.SetFighting(false);
        StageEnd.Recorded += end =>
        {
            if (end.s_f)
                Instance.PushStage(
                    RewardSourceText.Progress(StageDataScript.GET(end.stage_id),
                        UserData.Instance.GetStageNow(end.stage_id)), end.stage_id);
        };
        UserRecord.WorldMissionDone += npc =>
        {
            Instance.PushWorldMission(npc);
            LookIfIn();
        };
    }
}
