namespace Fablemarch.Lobby;

/// <summary>The rooms of a company, one at a time. Whoever has none stands on the lane and looks for one.</summary>
public sealed class ClanView : Screen
{
    public required ClanGuestView ClanListView { get; set; }
    public required ClanInfoView MemberView { get; set; }

    static ClanData Company => ClanData.Instance;

    public void ShowList() => Turn(isList: true);

    /// <summary>Those of the player's own company.</summary>
    public void ShowMembers() => ShowMembersOf(Company.clan_name);

    public void ShowMembersOf(string clan)
    {
        MemberView.InitClanInfo(clan);
        Turn(isList: false);
        TopPanel.SetBackActionForOnce(clan == Company.clan_name ? null : ShowList);
    }

    protected override void OnCreate() => Object.GetOrAdd<UIView>().InitAction = _ => Open();

    protected override void OnShow()
    {
        Company.ChangeStateEvent += ChangeState;
        SetDivisionButtons();
    }

    protected override void OnHide()
    {
        TopPanel.SetBackActionForOnce(null);
        Company.ChangeStateEvent -= ChangeState;
    }

    void Open()
    {
        if (Company.state == ClanData.State.Join) ShowMembers();
        else ShowList();
    }

    void Turn(bool isList)
    {
        if (isList) TopPanel.SetBackActionForOnce(null);
        (ClanListView.Object.Active, MemberView.Object.Active) = (isList, !isList);
        SetDivisionButtons();
    }

    void ChangeState(ClanData.State before, ClanData.State now)
    {
        if (now == ClanData.State.None && MemberView.Object.Active) ShowList();
        SetDivisionButtons();
    }

    void SetDivisionButtons() => ClanListView.Object.Get<Button>("Tabs/Row/Member")!.Usable = Company.state != ClanData.State.None;
}
