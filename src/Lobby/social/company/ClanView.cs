/*
 * Switches between the hall, the company list and the members' room, leaving just the chosen one
 * active, and keeps their tabs in step with the company's state. Opening leads to the hall in
 * state Join and otherwise to the list. The Show methods all go through Turn, which also drops any
 * back action. State changes are heard only between OnShow and OnHide.
 */
namespace Fablemarch.Lobby;

/// <summary>The rooms of a company, one at a time. Whoever has none stands on the lane and looks for one.</summary>
public sealed class ClanView : Screen
{
    public required ClanMainView MainView { get; set; }
    public required ClanGuestView ClanListView { get; set; }
    public required ClanInfoView MemberView { get; set; }

    static ClanData Company => ClanData.Instance;

    public void ShowHall() => Turn(MainView);

    public void ShowList() => Turn(ClanListView);

    /// <summary>Those of the player's own company.</summary>
    public void ShowMembers() => ShowMembersOf(Company.clan_name);

    public void ShowMembersOf(string clan)
    {
        MemberView.InitClanInfo(clan);
        Turn(MemberView);
        // Must follow Turn, which would wipe it. Only another company's members lead back to the
        // list.
        if (clan != Company.clan_name) TopPanel.SetBackActionForOnce(ShowList);
    }

    protected override void OnCreate() => Object.GetOrAdd<UIView>().InitAction = _ => Open();

    protected override void OnShow() => Company.ChangeStateEvent += ChangeState;

    protected override void OnHide()
    {
        TopPanel.SetBackActionForOnce(null);
        Company.ChangeStateEvent -= ChangeState;
    }

    void Open()
    {
        if (Company.state == ClanData.State.Join) ShowHall();
        else ShowList();
    }

    void Turn(Screen room)
    {
        TopPanel.SetBackActionForOnce(null);
        foreach (Screen one in (ReadOnlySpan<Screen>)[MainView, ClanListView, MemberView]) one.Object.Active = one == room;
        SetDivisionButtons();
    }

    void ChangeState(ClanData.State before, ClanData.State now)
    {
        // Whoever loses his company is moved out of rooms that need one; a list already open is
        // left alone.
        if (now == ClanData.State.None && !ClanListView.Object.Active) ShowList();
        SetDivisionButtons();
    }

    void SetDivisionButtons()
    {
        foreach (Screen room in (ReadOnlySpan<Screen>)[MainView, ClanListView, MemberView])
        {
            // Stricter than the member tab: in a state that is neither Join nor None, only the
            // members can be opened.
            room.Object.Get<Button>("Tabs/Row/Main")!.Usable = Company.state == ClanData.State.Join;
            room.Object.Get<Button>("Tabs/Row/Member")!.Usable = Company.state != ClanData.State.None;
        }
    }

    [Attaches]
    static void Attach()
    {
        // Two separate reasons: a member without attendance, or a positive joinWaitCount in
        // whatever state.
        NewMarks.Ask("ClanButton", () => Company is { state: ClanData.State.Join, IsAttendance: false } or { joinWaitCount: > 0 });
        Singleton<ClanData>.Made += company => company.AttendanceChanged += () => NewMarks.Tell("ClanButton");
    }
}
