using System.Text.Json;

namespace Fablemarch.Lobby;

/// <summary>The rooms of a company, one at a time. Whoever has none stands on the lane and looks for one.</summary>
public sealed class ClanView : Screen
{
    public enum CLAN_VIEW_TYPE { NONE = -1, RESEARCH, FRIENDLY, MEMBER, MY_CLAN, CLAN_LIST }

    public required ClanMainView MainView { get; set; }
    public required ClanGuestView ClanListView { get; set; }
    public required ClanInfoView MemberView { get; set; }

    static ClanData Company => ClanData.Instance;

    /// <summary>What the view is handed to open in one of its rooms.</summary>
    public static string BuildInitData(CLAN_VIEW_TYPE room) => JsonSerializer.Serialize(new InitData { viewType = (int)room });

    public void ShowHall() => Turn(MainView);

    public void ShowList() => Turn(ClanListView);

    /// <summary>Those of the player's own company.</summary>
    public void ShowMembers() => ShowMembersOf(Company.clan_name);

    public void ShowMembersOf(string clan)
    {
        MemberView.InitClanInfo(clan);
        Turn(MemberView);
        if (clan != Company.clan_name) TopPanel.SetBackActionForOnce(ShowList);
    }

    protected override void OnCreate() => Object.GetOrAdd<UIView>().InitAction = Open;

    protected override void OnShow() => Company.ChangeStateEvent += ChangeState;

    protected override void OnHide()
    {
        TopPanel.SetBackActionForOnce(null);
        Company.ChangeStateEvent -= ChangeState;
    }

    /// <summary>Whoever comes back finds the room in which he was.</summary>
    void Open(string? data)
    {
        var wish = data is { Length: > 0 } ? JsonSerializer.Deserialize<InitData>(data)! : null;
        if (wish == null && (ClanListView.Object.Active || Company.state == ClanData.State.Join && (MainView.Object.Active || MemberView.Object.Active))) return;
        if (wish is { viewType: (int)CLAN_VIEW_TYPE.MEMBER, clanName: not "" }) ShowMembersOf(wish.clanName);
        else if (Company.state != ClanData.State.Join || wish is { viewType: (int)CLAN_VIEW_TYPE.CLAN_LIST }) ShowList();
        else if (wish is { viewType: (int)CLAN_VIEW_TYPE.MEMBER }) ShowMembers();
        else ShowHall();
    }

    void Turn(Screen room)
    {
        TopPanel.SetBackActionForOnce(null);
        foreach (Screen one in (ReadOnlySpan<Screen>)[MainView, ClanListView, MemberView]) one.Object.Active = one == room;
        SetDivisionButtons();
    }

    void ChangeState(ClanData.State before, ClanData.State now)
    {
        if (now == ClanData.State.None && !ClanListView.Object.Active) ShowList();
        SetDivisionButtons();
    }

    void SetDivisionButtons()
    {
        foreach (Screen room in (ReadOnlySpan<Screen>)[MainView, ClanListView, MemberView])
        {
            room.Object.Get<Button>("Tabs/Row/Main")!.Usable = Company.state == ClanData.State.Join;
            room.Object.Get<Button>("Tabs/Row/Member")!.Usable = Company.state != ClanData.State.None;
        }
    }

    [Attaches]
    static void Attach()
    {
        NewMarks.Ask("ClanButton", () => Company is { state: ClanData.State.Join, IsAttendance: false } or { joinWaitCount: > 0 });
        GameMaster.Made += master => master.HandOffs[nameof(View.clan)] = (_, _) => BuildInitData(CLAN_VIEW_TYPE.NONE);
        Singleton<ClanData>.Made += company => company.AttendanceChanged += () => NewMarks.Tell("ClanButton");
    }

    public sealed class InitData
    {
        public int viewType { get; set; } = -1;

        /// <summary>Whose members are to be seen.</summary>
        public string clanName { get; set; } = "";
    }
}
