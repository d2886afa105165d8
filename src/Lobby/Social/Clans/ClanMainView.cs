/*
 * Shows the page of the player's clan from two chained server replies: ClanInfo supplies the
 * counts and flags held in clan, then ClanHistoryList supplies the notice and the news. Reload
 * starts this chain when the page opens, when ClanData reports a change, after the player has
 * answered the roll call and after a reward popup. The reward and attendance handlers alter clan
 * themselves on success and redraw from it, so the player sees the result before the next reply
 * replaces it.
 */
using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Main page of the player's clan: notice, history, attendance and mission.</summary>
public sealed class ClanMainView : Screen
{
    /// <summary>
    /// Width of the full progress bar for the attendance (AttendanceBarWidth), and for the clan mission
    /// (MissionBarWidth).
    /// </summary>
    const float AttendanceBarWidth = 274, MissionBarWidth = 302;

    // Heights of the area for the notice. Only the clan's master has a button below it.
    const float NoticeHeight = 90, NoticeHeightAboveButton = 56;

    const string Struck = "struck"; // State of the bell after the player's answer.
    const float FadeSeconds = 0.5f; // Duration of the bell's fading to grey.

    /// <summary>
    /// Figures by mission id: ShowMission takes (id - 1) % 8, so id 1 gets the first entry and id 9
    /// begins again there. Changing the order gives missions other figures.
    /// </summary>
    static readonly IReadOnlyList<string> guides = ["marigold", "saffron", "tallow", "bobbin", "marigold", "rubadub",
        "tallow", "colophon"];

    ClanInfo.ClanInfoData clan = new();
    /// <summary>
    /// The notice as the server holds it, possibly empty. The label can't serve for this, because
    /// it shows a default text in place of an empty notice.
    /// </summary>
    string clanNotice = "";

    /// <summary>Name of the clan to which the data belongs; empty until the server has sent it.</summary>
    string knownClan = "";
    /// <summary>
    /// Set while an attendance or reward request is under way, so that a second tap can't send
    /// another. OnShow clears it, so a reply that never came doesn't block the next visit.
    /// </summary>
    bool requesting;

    public required Label ClanName { get; set; }
    public required ScrollArea NoticeArea { get; set; }
    public required Label NoticeContent { get; set; }
    public required SceneObject NoticeChangeButton { get; set; }
    public required Column Content { get; set; }
    public required Button SituationAttendanceIcon { get; set; }
    public required TweenPlayer Bell { get; set; }
    public required Label SituationAttendanceText1 { get; set; }
    public required Rect Fill { get; set; }
    public required Button Answer { get; set; }
    public required SceneObject NoticeMsg { get; set; }
    public required SceneObject Middle { get; set; }
    public required SceneObject SituationCompetition { get; set; }
    public required SceneObject MissionMaster { get; set; }
    public required SceneObject Bubble { get; set; }
    public required Label MissionDesc { get; set; }
    public required SceneObject ClanMission { get; set; }
    public required Label SituationClanMissionText1 { get; set; }
    public required Label SituationClanMissionText2 { get; set; }
    public required Rect MissionFill { get; set; }

    static ClanData Clan => ClanData.Instance;

    /// <summary>
    /// Turns false when the player's clan has another name than the loaded one, so old data isn't
    /// taken for the new clan's. Without the first test, two empty names would count as a match.
    /// </summary>
    bool IsKnown => knownClan != "" && knownClan == Clan.clan_name;

    TextInput Notice => NoticeMsg.Part<TextInput>("Box/Input");

    /// <summary>
    /// Marks the player as present, once a day. When enough members are present, it takes the reward.
    /// </summary>
    public void OnclickSituationAttendance()
    {
        if (requesting || clan.a_c_r || !TopPanel.IsToday()) return;
        if (!clan.u_a_c)
        {
            requesting = true;
            ClanAttendance.Request(WhileAlive((ClanAttendance reply) =>
            {
                // Comes before the check for success, so that the player can try again after a
                // failure.
                requesting = false;
                if (!reply.IsSucceed()) return;
                (clan.u_a_c, clan.a_c) = (true, clan.a_c + 1);
                // Must come before ShowRollCall: Ring then finds the strike in progress and lets
                // it finish. In the other order, Ring would reset and grey the bell at once,
                // unless the reward is ready.
                if (Object.ActiveInScene) Strike();
                ShowRollCall();
                Reload();
            }));
        }
        else if (clan.a_c < ClanLimits.AttendancePage)
            PopupMessage.MSG_WARNING(null, Lang.MSG("CLAN_ATTENDANCE_ERROR"), modal: true, null);
        else
        {
            requesting = true;
            ClanAttendanceReward.Request(WhileAlive((ClanAttendanceReward reply) =>
            {
                requesting = false;
                if (!reply.IsSucceed()) return;
                clan.a_c_r = true; // Marks the reward as taken. The clan's data is loaded again only after the popup.
                ShowRollCall();
                PopupReward.OPEN(null, PopupReward.OpenKind.clan_attendance, PopupReward.OpenType.NormalOpen, "",
                    PopupReward.ResourceType.gold, reply.r_gold, 1, Reload, null);
            }));
        }
    }

    public void ExplainAttendance() => Explain("Attendance", Lang.MSG("ATTENDANCE"), Lang.MSG("CLAN_ATTENDANCE_TOLD"));

    /// <summary>Takes the reward for a finished clan mission. Explains the mission if there is none.</summary>
    public void OnClickSituationClanMission()
    {
        if (requesting || ClanMissionScript.GET(clan.mission_id) is not { } mission) return;
        // With a goal of 20, a count of 19 only explains the mission; 20 requests the reward, and
        // once m_r is set, a tap explains again.
        if (clan.m_r || clan.mission_count < mission.GetClanMissionCount())
        {
            Explain("ClanMission", mission.name, Lang.Format("CLAN_MISSION_TOLD", Lang.MSG(mission.Mode)));
            return;
        }
        if (!TopPanel.IsToday()) return; // The mission has ended at midnight.
        requesting = true;
        ClanMissionReward.Request(WhileAlive((ClanMissionReward reply) =>
        {
            requesting = false;
            if (!reply.IsSucceed()) return;
            clan.m_r = true;
            ShowMission();
            PopupReward.OPEN(null, PopupReward.OpenKind.clan_mission, PopupReward.OpenType.NormalOpen, "",
                PopupReward.ResourceType.ball_Super, reply.r_ball_super, 1, Reload, null);
        }));
    }

    /// <summary>Explains the clan competition.</summary>
    public void OnclickSituationCompetition() =>
        TutorialManager.Instance.goGuideTutorialSort(TutorialScript.SORT.GUIDE_CONQUEST_COMPETITION, []);

    public void onClickShowNotice()
    {
        // Fills in the stored notice, not the label's text; otherwise the default text would be
        // offered for editing and could be saved as a real notice.
        Notice.Text = clanNotice;
        NoticeMsg.Part<Label>("Box/Input/Hint").Text = Lang.Format("CLAN_DEFAULT_NOTICE", Clan.clan_name);
        NoticeMsg.Active = true;
        Notice.Offer();
    }

    public void ClickChangeNotice()
    {
        if (!WritableText.Check(Notice.Text)) return;
        ClanChangeNotice.Request(Notice.Text, WhileAlive((ClanChangeNotice reply) =>
        {
            if (!reply.IsSucceed()) return;
            // Shows what the server returned, because the input may have been edited since the
            // request.
            SetNotice(reply.notice);
            ClickCloseChangeNotice();
        }));
    }

    public void ClickCloseChangeNotice() => NoticeMsg.Active = false;

    protected override void OnCreate() => Bell.Passed = _ => FadeBell();

    protected override void OnShow()
    {
        // OnHide has to remove both handlers again; otherwise every visit would add them once more
        // and a change would be handled repeatedly.
        Clan.ChangeBuffEvent += ShowFlags;
        Clan.Changed += Reload;
        ShowFlags();
        requesting = false;
        SituationCompetition.Active = true;
        ClanName.ShowVerbatim(Clan.clan_name);
        NoticeMsg.Active = false;
        // Clears what belongs to another clan, so that none of it is seen while the request runs.
        // A known clan keeps its data and is redrawn at once.
        if (!IsKnown)
        {
            clan = new();
            NoticeChangeButton.Active = false;
            (clanNotice, NoticeContent.Text) = ("", "");
            Content.Show(Array.Empty<ClanHistoryList.ClanHistory>(), ShowNews);
        }
        Content.Object.Parent!.Get<ScrollArea>()!.Offset = default;
        ShowRollCall();
        ShowMission();
        Reload();
    }

    protected override void OnHide()
    {
        Clan.ChangeBuffEvent -= ShowFlags;
        Clan.Changed -= Reload;
    }

    protected override void OnFrame()
    {
        if (NoticeMsg.Active)
            NoticeMsg.Part<Label>("Box/Count").Text = $"{Notice.Text.Length} / {ClanData.CLAN_NOTICE_TEXT_MAX}";
    }

    void Explain(string card, string title, string text) =>
        Object.GetAbove<ClanView>()!.Explain(Object.Part<Rect>($"Cards/{card}"), title, text);

    void ShowFlags() => ClanResearchFlags.ShowOwn(Middle);

    void Reload() => ClanInfo.Request(WhileAlive((ClanInfo reply) =>
    {
        // A reply without a clan, or one that comes while the page is hidden, leaves the old data
        // in place; OnShow asks again.
        if (!reply.IsSucceed() || reply.my_clan == null || !Object.ActiveInScene) return;
        (clan, knownClan) = (reply.my_clan, Clan.clan_name);
        NoticeChangeButton.Active = Clan.IsClanMaster;
        NoticeArea.Rect.Size = NoticeArea.Rect.Size with
            { Y = Clan.IsClanMaster ? NoticeHeightAboveButton : NoticeHeight };
        ShowRollCall();
        ShowMission();
        ClanHistoryList.Request(WhileAlive((ClanHistoryList board) =>
        {
            if (!board.IsSucceed() || !Object.ActiveInScene) return;
            SetNotice(board.notice);
            // Puts the last entry of the reply first, and leaves board.list itself in its order.
            Content.Show([.. Enumerable.Reverse(board.list)], ShowNews);
        }));
    }));

    void SetNotice(string notice)
    {
        clanNotice = notice;
        NoticeArea.Offset = default;
        NoticeContent.ShowVerbatim(notice != "" ? notice : Lang.Format("CLAN_DEFAULT_NOTICE", Clan.clan_name));
    }

    void ShowRollCall()
    {
        Answer.Object.Active = SituationAttendanceText1.Object.Active = IsKnown;
        // If the limit is reached before the player has answered, both canAnswer and canFetch are
        // true. Answering then goes first, here as in OnclickSituationAttendance, and the next tap
        // fetches the reward.
        bool isFull = clan.a_c >= ClanLimits.AttendancePage, canAnswer = IsKnown && !clan.u_a_c,
            canFetch = isFull && !clan.a_c_r;
        SituationAttendanceText1.Text = $"{Math.Min(clan.a_c, ClanLimits.AttendancePage)}/{ClanLimits.AttendancePage}";
        // Multiplies by the float width first, because a division of the two integers would give 0
        // until the limit is reached. With half the limit present, the bar is 274 / 2 = 137 wide.
        Fill.Size = new(AttendanceBarWidth * Math.Min(clan.a_c, ClanLimits.AttendancePage) / ClanLimits.AttendancePage,
            Fill.Size.Y);
        Answer.Usable = SituationAttendanceIcon.Usable = canAnswer || canFetch;
        Answer.Purpose = SituationAttendanceIcon.Purpose = canAnswer;
        // Leaves the bell alone while the data is missing, since an empty clan would make it look
        // answered.
        if (IsKnown) Ring(canAnswer || canFetch);
        string otherwise = canFetch ? "Receive" : "ATTENDANCE_COMPLELTE";
        Answer.Object.Part<Label>("Label").Text = Lang.MSG(canAnswer ? "ATTENDANCE_POSSIBLE" : otherwise);
    }

    /// <summary>
    /// Animates the attendance bell while the player should tap it, and stops it otherwise. After the player has
    /// tapped it, another animation stops it.
    /// </summary>
    void Ring(bool calls)
    {
        bool isStruck = Bell.State == Struck && !Bell.Ended;
        // The strike goes on to its end; the greying is left to FadeBell.
        if (isStruck && !calls) return;
        SituationAttendanceIcon.Object.Get<Image>()!.Grey = !calls;
        // A bell that is already ringing isn't started again, so redraws don't make it jump back.
        // A strike is cut short if the reward can now be fetched, because the bell has to call
        // again.
        if (!calls) Bell.Reset();
        else if (isStruck || Bell.Ended) Bell.PlayFromHere(Bell.First);
    }

    void Strike()
    {
        SoundManager.instance.PlayEffectSound("clock_strike");
        Bell.PlayFromHere(Struck);
    }

    void FadeBell()
    {
        var bell = SituationAttendanceIcon.Object;
        // Taken while the bell is still in colour. The picture then fades in front of the bell
        // that is already grey, which looks like a slow change of colour.
        var before = Interface.Capture(bell);
        bell.Get<Image>()!.Grey = true;
        Afterimage.FadeInFrontOf(bell, before, seconds: FadeSeconds);
    }

    /// <summary>Shows the clan mission, with a comment by the guide who brings it.</summary>
    void ShowMission()
    {
        var mission = ClanMissionScript.GET(clan.mission_id);
        MissionMaster.Active = Bubble.Active = ClanMission.Active = mission != null;
        if (mission == null) return;
        int goal = mission.GetClanMissionCount(), done = Math.Min(clan.mission_count, goal);
        MissionMaster.Get<Portrait>()!.Figure = guides[(mission.id - 1) % guides.Count];
        SituationClanMissionText1.Text = mission.name;
        SituationClanMissionText2.Text = done < goal
            ? string.Create(Lang.Notation, $"{done}/{goal}")
            : Lang.MSG(clan.m_r ? "COMPLETED" : "Receive");
        MissionFill.Size = new(MissionBarWidth * done / goal, MissionFill.Size.Y);
        // After the reward, the attendance count picks one of three texts: mission 4 with 7
        // members present uses CLAN_MISSION_DESC_4_1, because 7 % 3 = 1.
        MissionDesc.Text = clan.m_r
            ? Lang.MSG($"CLAN_MISSION_DESC_{mission.id}_{clan.a_c % 3}")
            : Lang.Format(done < goal ? $"CLAN_MISSION_NOTICE_{mission.id}" : $"CLAN_MISSION_COMPLETE_{mission.id}",
                Clan.clan_name);
    }

    static void ShowNews(SceneObject slip, ClanHistoryList.ClanHistory news)
    {
        // Groups the kinds under four titles by upper limits, checked in order: 3 gives 0, 4 and
        // 11 give 1, 14 gives 2, and 15 gives 3.
        slip.Part<Label>("Title").Text =
            Lang.MSG($"CLAN_HISTORY_TYPE_{news.kind switch { <= 3 => 0, <= 11 => 1, <= 14 => 2, _ => 3 }}");
        // Shows only the first line. For a research, a second line describes its effect, as its flag does.
        slip.Part<Label>("Content").Text =
            ClanChatting.GetClanHistoryContent(news.kind, news.v1, news.v2).Split('\n')[0];
        slip.Part<Label>("Date").Text = When(news.t);
    }

    /// <summary>Returns the time if it was today, else the date.</summary>
    internal static string When(string time) =>
        DateTime.TryParse(time, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var moment)
            ? moment.ToString(moment.Date == Loop.Current.Clock.Utc.ToLocalTime().Date ? "HH:mm" : "M", Lang.Notation)
            : "";
}
