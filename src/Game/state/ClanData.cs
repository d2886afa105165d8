using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game;

/// <summary>With which company the player marches, or at whose door he waits, and what he may do there.</summary>
public sealed class ClanData : Singleton<ClanData>
{
    public const int CLAN_CREATE_PRICE = 3000, CLAN_NAME_MAX = 12, CLAN_GREETING_TEXT_MAX = 256, CLAN_NOTICE_TEXT_MAX = 128, CLAN_JOIN_COUNT_MAX = 30;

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

    /// <summary>The state before, and the new one.</summary>
    public event Action<State, State> ChangeStateEvent = delegate { };

    public event Action AttendanceChanged = delegate { };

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
        (state, clanGrade, joinWaitCount) = (now, 0, 0);
        ChangeStateEvent(before, now);
        SetClanButtonNew(false);
        if (now == State.Join) ClanInfo.Request(null);
    }

    [Attaches]
    static void Attach() => TestLogin.AccountFilled += login => Instance.setClanData(login.clan_name ?? "", login.clan_master_nickname ?? "", login.clan_wait);
}
