using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Announces what has become ready: each thing once an account, and one at a time. It looks by itself whenever the account has
/// changed; whoever knows of something else pushes it.
/// </summary>
public sealed partial class PopupAlarmManager : Singleton<PopupAlarmManager>
{
    /// <summary>Several changes that come together are looked at once.</summary>
    const float LookAfter = 0.3f;

    /// <summary>Over the ribbon of a result, which has been read by then, not over what each hero has done.</summary>
    static readonly Vector2 AboveHeroes = new(0, 122);

    string fileName = "";
    AlarmData alarmData = new();
    ShowData? NowShowData, told;
    PopupAlarm? shown;

    public void PushStage(int progress, int stageId) => NowShowData = new(KIND.STAGE, stageId, progress);

    public void PushWorldMission(WorldMissionScript.Npc npc)
    {
        if (npc != WorldMissionScript.Npc.NONE) NowShowData ??= new(KIND.WORLD_MISSION, (int)npc);
    }

    public void PushMission()
    {
        for (int place = 0; place < UserRecord.MISSION_MAX; place++)
            if (UserRecord.Instance.IsMissionReward(place) && !UserRecord.Instance.IsCompletedMission(place)) Push(KIND.MISSION, UserRecord.Instance.GetMission(place)!.ID, alarmData.missionList);
    }

    public void PushResearch()
    {
        foreach (var research in ResearchScript.GET_DICTIONARY().Values)
            if (!UserRecord.Instance.IsCompleteResearch(research.ID) && research.isMeetCondition()) Push(KIND.RESEARCH, research.ID, alarmData.researchList);
    }

    public void PushClickSchool()
    {
        foreach (var lesson in ClickSchoolScript.GET_LIST())
            if (!UserRecord.Instance.IsAlreadyRewardSchool(lesson.id) && !lesson.IsGuideTutorialType() && lesson.IsOpen() && lesson.IsComplete()) Push(KIND.CLICK_SCHOOL, lesson.id, alarmData.clickSchoolList);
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

    /// <summary>Shows what waits, if the player can see it now; else it waits on.</summary>
    public void Show()
    {
        var master = GameMaster.Instance;
        if (NowShowData is not { } news || !master.isLoadingComplete || PopupAlarm.IsAnyShown || DayArrival.IsOn || BallSeries.IsOn || LobbyCalls.IsTutorialPlaying()) return;
        (NowShowData, told) = (null, news);
        if (TextOf(news) is { } text)
        {
            shown = PopupAlarm.SHOW(null, text.Title, text.Desc, master.LoadedScene != GameMaster.SceneType.WARISLAND_DEFENCE, () => Go(news));
            if (Battle.IsOpen && Battle.Field.ResultUIManager is { Destroyed: false, Object.ActiveInScene: true }) shown.Rect.Offset += AboveHeroes;
        }
        Save();
    }

    /// <summary>Looks for whatever has become ready, and tells of it.</summary>
    public void Look()
    {
        PushClickSchool();
        PushResearch();
        PushMission();
        Show();
    }

    protected override void OnCreate()
    {
        fileName = $"Alarm{SettingManager.Instance.GetUserCode()}.json";
        KeptText.Read(fileName, text => alarmData = KeptJson.Read<AlarmData>(text));
    }

    static int Number(DateTime date, string format) => int.Parse(date.ToString(format, CultureInfo.InvariantCulture), CultureInfo.InvariantCulture);

    void Push(KIND kind, int id, List<int> announced)
    {
        if (announced.Contains(id)) return;
        announced.Add(id);
        NowShowData = new(kind, id);
    }

    void Save() => KeptText.Write(fileName, KeptJson.Write(alarmData) + "\n");

    void BeginDay(double end)
    {
        if (alarmData.RecodeMissionTime == end) return;
        alarmData.RecodeMissionTime = end;
        alarmData.missionList.Clear();
    }

    /// <summary>For the name of the place that comes. Who leaves a result early reads the news in the lobby.</summary>
    void MakeRoom(bool isBattle)
    {
        if (shown == null) return;
        shown.Leave();
        if (!isBattle) NowShowData ??= told;
    }

    void LookSoon()
    {
        if (!IsPending(Look)) After(LookAfter, Look);
    }

    [Attaches]
    static void Attach()
    {
        static void LookIfIn()
        {
            if (RecordManager.Instance.isLoginComplete) Instance.LookSoon();
        }
        UserData.StandardTimeUpdated += end => Instance.BeginDay(end);
        UserData.OnUpdateDataEvent += _ => LookIfIn();
        UserRecord.UpdateMissionAction += LookIfIn;
        UIViewManager.HubReached += () => Instance.Show();
        GameMaster.Made += master =>
        {
            master.SceneLoadStarted += scene => Instance.MakeRoom(isBattle: scene != GameMaster.SceneType.UIFLOW);
            master.SceneLoaded += scene =>
            {
                if (scene == GameMaster.SceneType.UIFLOW) Instance.Show();
            };
        };
        DayArrival.Over += () => Instance.Show();
        PopupAlarm.Gone += () =>
        {
            if (GameMaster.Instance.LoadedScene == GameMaster.SceneType.WARISLAND_DEFENCE || UIViewManager.IsOpen && UIViewManager.Instance.NowView() == View.relayStation) return;
            Instance.Show();
        };
        StageEnd.Recorded += end =>
        {
            if (end.s_f) Instance.PushStage(PlaceText.Progress(StageDataScript.GET(end.stage_id), UserData.Instance.GetStageNow(end.stage_id)), end.stage_id);
        };
        UserRecord.WorldMissionDone += npc =>
        {
            Instance.PushWorldMission(npc);
            LookIfIn();
        };
    }
}
