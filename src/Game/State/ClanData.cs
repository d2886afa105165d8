using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Game;

/// <summary>
/// The player's clan, which players know as company, with his rights in it. If he has only applied for membership, it
/// is the clan of the application.
/// </summary>
public sealed partial class ClanData : Singleton<ClanData>
{
    public const int CLAN_CREATE_PRICE = ClanLimits.FoundingPrice, CLAN_NAME_MAX = ClanLimits.LongestName,
        CLAN_GREETING_TEXT_MAX = ClanLimits.LongestGreeting,
        CLAN_NOTICE_TEXT_MAX = ClanLimits.LongestNotice, CLAN_JOIN_COUNT_MAX = ClanLimits.MostMembers;

    /// <summary>
    /// Seconds without a connection after which no member is shown as online. Most connections are restored sooner.
    /// </summary>
    const float UnnoticedCut = 2;

    public enum State { None, JoinWait, Join }

    public enum CLAN_GRADE { NONE = 1, MEMBER, MANAGER, MASTER }

    public string clan_name { get; private set; } = "";
    public string master_nickname { get; private set; } = "";
    public State state { get; private set; }

    /// <summary>Number of players who have applied for membership and wait for approval.</summary>
    public int joinWaitCount { get; private set; }

    /// <summary>
    /// The player's office in the clan, as a number of <see cref="CLAN_GRADE"/>; 0 if it is not known yet.
    /// </summary>
    public int clanGrade { get; private set; }

    /// <summary>Whether the player has recorded his attendance today.</summary>
    public bool IsAttendance { get; private set; }

    public bool IsClanMaster => clanGrade == (int)CLAN_GRADE.MASTER;

    public bool IsClanManager => clanGrade == (int)CLAN_GRADE.MANAGER;

    public bool IsClanStaff => IsClanMaster || IsClanManager;

    /// <summary>
    /// Nicknames of the members who are online. Empty while the game has no connection.
    /// </summary>
    public List<string> connect_member_list { get; } = [];

    /// <summary>Raised when a member comes online or goes offline.</summary>
    public event Action OnChangeClanMember = delegate { };

    /// <summary>Raised when the member list of the player's clan was received.</summary>
    public event Action<ClanIntroduce> ChangeMemberEvent = delegate { };

    /// <summary>Raised with the old and the new state of the player's membership.</summary>
    public static event Action<State, State> ChangeStateEvent = delegate { };

    public static event Action AttendanceChanged = delegate { };

    /// <summary>
    /// Raised when another member has changed the clan. Screens that show the clan then load it again.
    /// </summary>
    public event Action? Changed;

    /// <summary>Raised with the text of a reminder for the clan chat, for example about today's attendance.</summary>
    public static event Action<string> NoticeAdded = delegate { };

    /// <summary>
    /// Raised with the former office if the player has got another one while his connection was broken.
    /// </summary>
    public static event Action<int> OfficeChangedUnheard = delegate { };

    /// <summary>Whether the connection was broken since the clan was last loaded.</summary>
    bool mayHaveMissedNews;

    /// <summary>Whether the reminders have been added to the clan chat since the player joined or signed in.</summary>
    internal bool IsAddNotice { get; set; }

    /// <summary>Id of the clan's mission, as the server last reported it.</summary>
    internal int MissionId { get; set; }

    public string GetJoinedClanName() => state == State.Join ? clan_name : "";

    public void SetClanGrade(int grade)
    {
        int before = clanGrade;
        clanGrade = grade;
        if (mayHaveMissedNews && before > 0 && grade != before) OfficeChangedUnheard(before);
        mayHaveMissedNews = false;
    }

    /// <summary>
    /// Sets the number of players who wait for approval. If there are more than before, a line in the clan chat says
    /// so.
    /// </summary>
    public void SetClanJoinWaitCount(int count)
    {
        bool isMore = count > joinWaitCount;
        joinWaitCount = count;
        if (isMore) AddNoticeChat(Lang.Format("CLAN_NOTICE_APPLICANTS", count));
    }

    public void SetClanButtonNew(bool isAttendance)
    {
        IsAttendance = isAttendance;
        AttendanceChanged();
    }

    /// <summary>Sets the clan to which the player belongs, or has applied.</summary>
    /// <param name="clan">Name of the clan; empty for none.</param>
    /// <param name="waits">Whether the player still waits to be accepted.</param>
    public void setClanData(string clan, string master, bool waits)
    {
        (clan_name, master_nickname) = (clan, master);
        var membership = waits ? State.JoinWait : State.Join;
        var (before, now) = (state, clan == "" ? State.None : membership);
        if (now == before) return;
        state = now;
        clanGrade = 0;
        joinWaitCount = 0;
        MissionId = 0;
        IsAddNotice = false;
        SetClanBuffs([], [], []);
        ChangeStateEvent(before, now);
        SetClanButtonNew(false);
        Nets.ResetClanChatting();
        connect_member_list.Clear();
        if (now != State.Join) return;
        Start(Nets.CLAN_CHATTING.StayOpen());
        ClanInfo.Request(null);
    }

    internal void TellMembers(ClanIntroduce now) => ChangeMemberEvent(now);

    void Apply(Connect said)
    {
        if (said.nickname == "")
        {
            SetClanJoinWaitCount(said.c_w);
            connect_member_list.Clear();
            mayHaveMissedNews = Nets.CLAN_CHATTING.WasLost;
            if (mayHaveMissedNews) RefreshDatas();
        }
        foreach (string name in said.nickname == "" ? said.c_m_l : [said.nickname])
            if (!connect_member_list.Contains(name)) connect_member_list.Add(name);
        OnChangeClanMember();
        AttendanceChanged();
    }

    void Apply(ClanAnswer said)
    {
        if (state != State.JoinWait) return;
        if (said.joined) setClanData(said.clan_name, said.clan_master_nickname, waits: false);
        else setClanData("", "", false);
        Changed?.Invoke();
    }

    /// <summary>
    /// After a reconnect, asks whether the player's application was answered meanwhile, and tells him.
    /// </summary>
    void AskForAnswer()
    {
        if (state != State.JoinWait || !Nets.GAME_CHATTING.WasLost) return;
        string clan = clan_name;
        ClanList.Request(0, WhileAlive((ClanList reply) =>
        {
            if (reply.IsSucceed() && state != State.JoinWait)
                new ClanAnswer { clan_name = clan, joined = state == State.Join }.Succeeded();
        }));
    }

    internal void HandleLostLine() => After(UnnoticedCut, () =>
    {
        if (Nets.IsOpenClanChatting) return;
        connect_member_list.Clear();
        OnChangeClanMember();
    });

    void RemoveConnected(string nickname)
    {
        if (connect_member_list.Remove(nickname)) OnChangeClanMember();
    }

    internal static void AddNoticeChat(string text) => NoticeAdded(text);

    /// <summary>
    /// Loads the clan's data again after a change by another member. The player may no longer belong to the clan.
    /// </summary>
    public void RefreshDatas()
    {
        if (Changed != null) Changed();
        else ClanInfo.Request(null);
    }

    internal static void Register()
    {
        TimeUpdate.DayChanged += _ =>
        {
            if (Instance.state == State.Join) ClanInfo.Request(null); // Attendance begins again every day.
        };
        TestLogin.StateFilled += login =>
        {
            Instance.setClanData("", "", false); // The connections of an earlier login have ended.
            Instance.setClanData(login.clan_name ?? "", login.clan_master_nickname ?? "", login.clan_wait);
            if (login.clan_buff_info is { } researches) Instance.SetClanBuffs(researches.a_b_l, researches.p_b_l, null);
        };
        ClanAnswer.Received += said => Instance.Apply(said);
        NormalConnect.Received += _ => Instance.AskForAnswer();
        Connect.Received += said => Instance.Apply(said);
        ExitMember.Received += said => Instance.RemoveConnected(said.nickname);
        ClanChat.Doubted += () => ClanInfo.Request(null);
    }

    internal static void ResetStatics()
    {
        ChangeStateEvent = delegate { };
        AttendanceChanged = delegate { };
        NoticeAdded = delegate { };
        OfficeChangedUnheard = delegate { };
    }
}
