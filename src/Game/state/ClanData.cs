using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Game;

/// <summary>With which company the player marches, or at whose door he waits, and what he may do there.</summary>
public sealed partial class ClanData : Singleton<ClanData>
{
    public const int CLAN_CREATE_PRICE = ClanLimits.Price, CLAN_NAME_MAX = ClanLimits.Name, CLAN_GREETING_TEXT_MAX = ClanLimits.Greeting,
        CLAN_NOTICE_TEXT_MAX = ClanLimits.Notice, CLAN_JOIN_COUNT_MAX = ClanLimits.Members;

    public enum State { None, JoinWait, Join }

    public enum CLAN_GRADE { NONE = 1, MEMBER, MANAGER, MASTER }

    public string clan_name { get; private set; } = "";
    public string master_nickname { get; private set; } = "";
    public State state { get; private set; }

    /// <summary>How many wait for an answer of the captain or a mate.</summary>
    public int joinWaitCount { get; private set; }

    /// <summary>0 as long as it is not known.</summary>
    public int clanGrade { get; private set; }

    /// <summary>Today's roll-call is answered.</summary>
    public bool IsAttendance { get; private set; }

    public bool IsClanMaster => clanGrade == (int)CLAN_GRADE.MASTER;

    public bool IsClanManager => clanGrade == (int)CLAN_GRADE.MANAGER;

    public bool IsClanStaff => IsClanMaster || IsClanManager;

    /// <summary>Who of the company is there.</summary>
    public List<string> connect_member_list { get; } = [];

    /// <summary>Somebody has come, or gone.</summary>
    public event Action OnChangeClanMember = delegate { };

    /// <summary>The members of the player's own company, as they are now.</summary>
    public event Action<ClanIntroduce> ChangeMemberEvent = delegate { };

    /// <summary>The state before, and the new one.</summary>
    public event Action<State, State> ChangeStateEvent = delegate { };

    public event Action AttendanceChanged = delegate { };

    /// <summary>Somebody has done something: whoever shows the company asks how it stands now.</summary>
    public event Action? Changed;

    /// <summary>Something that the player should not forget.</summary>
    public event Action<string> NoticeAdded = delegate { };

    /// <summary>Since he came in, he was reminded of what there is to do.</summary>
    internal bool IsAddNotice { get; set; }

    /// <summary>What everybody works at, as he was last told.</summary>
    internal int MissionId { get; set; }

    public string GetJoinedClanName() => state == State.Join ? clan_name : "";

    public void SetClanGrade(int grade) => clanGrade = grade;

    public void SetClanJoinWaitCount(int count) => joinWaitCount = count;

    public void SetClanButtonNew(bool isAttendance)
    {
        IsAttendance = isAttendance;
        AttendanceChanged();
    }

    /// <param name="clan">Empty for none.</param>
    /// <param name="waits">He has knocked, and nobody has answered yet.</param>
    public void setClanData(string clan, string master, bool waits)
    {
        (clan_name, master_nickname) = (clan, master);
        var (before, now) = (state, clan == "" ? State.None : waits ? State.JoinWait : State.Join);
        if (now == before) return;
        state = now;
        clanGrade = 0;
        joinWaitCount = 0;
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

    void Hear(Connect said)
    {
        if (said.nickname == "") joinWaitCount = said.c_w;
        foreach (string name in said.nickname == "" ? said.c_m_l : [said.nickname])
            if (!connect_member_list.Contains(name)) connect_member_list.Add(name);
        OnChangeClanMember();
        AttendanceChanged();
    }

    void Miss(string nickname)
    {
        if (connect_member_list.Remove(nickname)) OnChangeClanMember();
    }

    internal void AddNoticeChat(string text) => NoticeAdded(text);

    /// <summary>Somebody has changed the company: perhaps the player is no longer in it.</summary>
    public void RefreshDatas()
    {
        if (Changed != null) Changed();
        else ClanInfo.Request(null);
    }

    internal static void Register()
    {
        TimeUpdate.DayChanged += _ =>
        {
            if (Instance.state == State.Join) ClanInfo.Request(null); // The roll is called anew.
        };
        TestLogin.StateFilled += login =>
        {
            Instance.setClanData("", "", false); // The connections of an earlier login have ended.
            Instance.setClanData(login.clan_name ?? "", login.clan_master_nickname ?? "", login.clan_wait);
            if (login.clan_buff_info is { } researches) Instance.SetClanBuffs(researches.a_b_l, researches.p_b_l, null);
        };
        Connect.Received += said => Instance.Hear(said);
        ExitMember.Received += said => Instance.Miss(said.nickname);
        ClanChat.Doubted += () => ClanInfo.Request(null);
    }
}
