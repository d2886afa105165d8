using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Announces what has become ready: each thing once an account, and one at a time. It looks by itself whenever the account has
/// changed; whoever knows of something else pushes it. The news wait for the square: anywhere else they would lie over what is
/// read or touched there.
/// </summary>
public sealed partial class PopupAlarmManager : Singleton<PopupAlarmManager>
{
    /// <summary>Several changes that come together are looked at once.</summary>
    const float LookAfter = 0.3f;

    /// <summary>From where notes run in down to the feet of whoever stands in the street: no button and no face lies there.</summary>
    internal static readonly Vector2 InStreet = new(0, -336);

    /// <summary>Who has seen it for so long has read it, in real seconds.</summary>
    const float Reading = 2;

    string fileName = "";
    AlarmData alarmData = new();
    ShowData? NowShowData, told;
    PopupAlarm? shown;
    double shownAt;

    /// <summary>The player stands in the square, and nothing else wants to be seen.</summary>
    internal static bool HasRoom => UIViewManager.IsOpen && UIViewManager.Instance.IsMain() && !UIViewManager.Instance.IsChangingView()
        && GameMaster.Instance.isLoadingComplete && !TutorialManager.Instance.isPlayTutorial() && !DailyPopupQueue.IsOn && !MoreMenu.IsOut
        && !PopupManager.Instance.IsAnyOpen;

    /// <summary>Something waits to be told.</summary>
    internal bool HasNews => NowShowData != null;

    public void PushStage(int progress, int stageId)
    {
        if (NowShowData is { } waiting && OpensDrumrock(waiting)) return;
        if (NowShowData?.kind == KIND.LETTER) alarmData.letters = 0; // Both are told after it.
        if (NowShowData?.kind == KIND.BOND) alarmData.sync = 0;
        NowShowData = new(KIND.STAGE, stageId, progress);
    }

    public void PushWorldMission(WorldMissionScript.Npc npc)
    {
        if (npc != WorldMissionScript.Npc.NONE) NowShowData ??= new(KIND.WORLD_MISSION, (int)npc);
    }

    /// <summary>For whom it is better than his own.</summary>
    public void PushWeapon(ItemScript weapon)
    {
        if (EquipmentAdvice.BestHeroFor(weapon) is { } hero && EquipmentAdvice.WouldImprove(hero, weapon)) NowShowData ??= new(KIND.WEAPON, hero.ID, weapon.ID);
    }

    public void PushMission()
    {
        for (int place = 0; place < UserRecord.MISSION_MAX; place++)
            if (UserRecord.Instance.IsMissionReward(place) && !UserRecord.Instance.IsCompletedMission(place))
                Push(KIND.MISSION, UserRecord.Instance.GetMission(place)!.ID, alarmData.missionList);
    }

    public void PushResearch()
    {
        foreach (var research in ResearchScript.GET_DICTIONARY().Values)
            if (!UserRecord.Instance.IsCompleteResearch(research.ID) && research.isMeetCondition()) Push(KIND.RESEARCH, research.ID, alarmData.researchList);
    }

    public void PushClickSchool()
    {
        foreach (var lesson in ClickSchoolScript.GET_LIST())
            if (!UserRecord.Instance.IsAlreadyRewardSchool(lesson.id) && !lesson.IsGuideTutorialType() && lesson.IsOpen() && lesson.IsComplete())
                Push(KIND.CLICK_SCHOOL, lesson.id, alarmData.clickSchoolList);
    }

    /// <summary>Once for as many as wait: whoever leaves them there knows of them.</summary>
    public void PushLetters()
    {
        int count = UIDataManager.Instance.messageCount;
        if (count > alarmData.letters && NowShowData != null) return; // After that.
        if (count > alarmData.letters) NowShowData = new(KIND.LETTER, 0);
        alarmData.letters = count;
    }

    /// <summary>What the first step of the bond has opened; of the later ones Madam Colophon speaks herself.</summary>
    public void PushSync()
    {
        int step = UserData.Instance.GetSyncIndex();
        if (step > alarmData.sync && NowShowData != null) return; // After that.
        if (step == 1 && alarmData.sync == 0) NowShowData = new(KIND.BOND, UserData.SYNC_RATE[step]);
        alarmData.sync = step;
    }

    /// <summary>The week's ranking is counted in the first hour after it.</summary>
    public void PushWeeklyReward()
    {
        var now = ServerTime.Now;
        if (now is { DayOfWeek: DayOfWeek.Monday, Hour: 0 }) return;
        Push(KIND.WEEKLY_REWARD, Number(now.AddDays((7 - (int)now.DayOfWeek) % 7), "yyMMdd"), alarmData.weeklyRewardList);
    }

    public void PushMonthlyReward()
    {
        if (ServerTime.Now is not { Day: 1, Hour: 0 } and var now) Push(KIND.MONTHLY_REWARD, Number(now, "yyMM"), alarmData.monthlyRewardList);
    }

    /// <summary>Looks for whatever has become ready, and tells of it.</summary>
    public void Look()
    {
        PushClickSchool();
        PushResearch();
        PushMission();
        PushLetters();
        PushSync();
    }

    protected override void OnCreate()
    {
        fileName = $"Alarm{SettingManager.Instance.GetUserCode()}.json";
        BackedUpTextFile.Read(fileName, text => alarmData = LocalJson.Read<AlarmData>(text));
    }

    protected override void OnFrame()
    {
        if (HasRoom)
        {
            if (NowShowData is { } news && !PopupAlarm.IsAnyShown) Show(news);
        }
        else if (told != null) TakeBack();
    }

    void Show(ShowData news)
    {
        (NowShowData, told, shownAt) = (null, news, Clock.RealNow);
        if (TextOf(news) is { } text)
        {
            shown = PopupAlarm.SHOW(null, text.Title, text.Desc, isOkButton: true, () => Go(news));
            shown.Rect.Offset += InStreet;
        }
        Save();
        LookSoon(); // For what let this go first.
    }

    /// <summary>Something else wants to be seen. What has hardly been read is told again.</summary>
    void TakeBack()
    {
        if (shown != null) shown.Leave();
        if (Clock.RealNow - shownAt < Reading) NowShowData ??= told;
        told = null;
    }

    static int Number(DateTime date, string format) => int.Parse(date.ToString(format, CultureInfo.InvariantCulture), CultureInfo.InvariantCulture);

    void Push(KIND kind, int id, List<int> announced)
    {
        if (announced.Contains(id) || IsToldOnce(NowShowData)) return; // After that: it is looked for again.
        announced.Add(id);
        NowShowData = new(kind, id);
    }

    void Save() => BackedUpTextFile.Write(fileName, LocalJson.Write(alarmData) + "\n");

    void BeginDay(double end)
    {
        if (alarmData.RecodeMissionTime == end) return;
        alarmData.RecodeMissionTime = end;
        alarmData.missionList.Clear();
    }

    void LookSoon()
    {
        if (!IsPending(Look)) After(LookAfter, Look);
    }

    internal static void Register()
    {
        static void LookIfIn()
        {
            if (RecordManager.Instance.isLoginComplete) Instance.LookSoon();
        }
        UserData.StandardTimeUpdated += end => Instance.BeginDay(end);
        UserData.OnUpdateDataEvent += _ => LookIfIn();
        UserRecord.UpdateMissionAction += LookIfIn;
        UIDataManager.MessageCountChangeEvent += LookIfIn;
        StageEnd.Recorded += end =>
        {
            if (end.s_f) Instance.PushStage(RewardSourceText.Progress(StageDataScript.GET(end.stage_id), UserData.Instance.GetStageNow(end.stage_id)),
                end.stage_id);
        };
        UserRecord.WorldMissionDone += npc =>
        {
            Instance.PushWorldMission(npc);
            LookIfIn();
        };
    }
}
