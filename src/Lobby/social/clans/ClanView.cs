using System.Text.Json;

namespace Fablemarch.Lobby;

/// <summary>The rooms of a company, one at a time. Whoever has none stands on the lane and looks for one.</summary>
public sealed class ClanView : Screen
{
    /// <summary>Between a flag and the words about it.</summary>
    const float Gap = 6;

    public enum CLAN_VIEW_TYPE { NONE = -1, RESEARCH, FRIENDLY, MEMBER, MY_CLAN, CLAN_LIST }

    /// <summary>What the doors between the rooms are called.</summary>
    static readonly IReadOnlyList<string> doors = ["Research", "Friendly", "Member", "Main", "List"];

    CLAN_VIEW_TYPE curViewType = CLAN_VIEW_TYPE.NONE;

    public required ClanResearchView ResearchView { get; set; }
    public required ClanFriendlyView FriendlyView { get; set; }
    public required ClanInfoView MemberView { get; set; }
    public required ClanMainView MainView { get; set; }
    public required ClanGuestView ClanListView { get; set; }
    public required SceneObject BuffDesc { get; set; }

    static ClanData Company => ClanData.Instance;

    /// <summary>By <see cref="CLAN_VIEW_TYPE"/>.</summary>
    IReadOnlyList<Screen> Rooms => [ResearchView, FriendlyView, MemberView, MainView, ClanListView];

    /// <summary>What the view is handed to open in one of its rooms.</summary>
    public static string BuildInitData(CLAN_VIEW_TYPE room) => JsonSerializer.Serialize(new InitData { viewType = (int)room });

    public void SetViewAndInitUI(CLAN_VIEW_TYPE room)
    {
        if (room == CLAN_VIEW_TYPE.MEMBER) InitClanInfoUI(Company.clan_name);
        else Turn(room);
    }

    /// <summary>The members of any company.</summary>
    public void InitClanInfoUI(string clan)
    {
        MemberView.InitClanInfo(clan);
        Turn(CLAN_VIEW_TYPE.MEMBER);
    }

    /// <summary>Tells what a study does, below its flag. Any touch ends that.</summary>
    internal void Explain(Rect flag, ClanResearchScript research)
    {
        var (sheet, room, at) = (BuffDesc.Part<Rect>("Sheet"), Rooms[(int)curViewType].Object.Get<Rect>()!.ScreenBox(), flag.ScreenBox());
        BuffDesc.Part<Label>("Sheet/BuffDescText").Text = $"<color=amberL>{research.Name}</color>\n{research.GetDesc()}";
        sheet.Offset = new(Math.Clamp(at.Left - room.Left, Gap, room.Width - sheet.Size.X - Gap), at.Bottom - room.Bottom - sheet.Size.Y - Gap);
        BuffDesc.Active = true;
    }

    protected override void OnCreate()
    {
        var view = Object.GetOrAdd<UIView>();
        (view.InitAction, view.ReturnAction, view.StepBack) = (InitAction, static () => { }, LeaveGuests);
        foreach (var room in Rooms)
            foreach (var (type, door) in doors.Index())
                room.Object.Part<Button>($"Tabs/Row/{door}").Tapped = () => OnClickDivision((CLAN_VIEW_TYPE)type);
    }

    protected override void OnShow() => ClanData.ChangeStateEvent += ChangeState;

    protected override void OnHide() => ClanData.ChangeStateEvent -= ChangeState;

    /// <summary>From the members of another company the way leads back to its door.</summary>
    bool LeaveGuests()
    {
        if (curViewType != CLAN_VIEW_TYPE.MEMBER || !MemberView.IsOtherClan) return false;
        SetViewAndInitUI(CLAN_VIEW_TYPE.CLAN_LIST);
        return true;
    }

    /// <summary>Whoever opens it anew finds the room in which he was.</summary>
    void InitAction(string? data)
    {
        var wish = data is { Length: > 0 } ? JsonSerializer.Deserialize<InitData>(data)! : null;
        var room = (CLAN_VIEW_TYPE)(wish?.viewType ?? (int)curViewType);
        if (wish == null && room == CLAN_VIEW_TYPE.MEMBER && MemberView.Object.Active) return; // Perhaps those of another company.
        if (room == CLAN_VIEW_TYPE.MEMBER && wish is { clanName: not "" }) InitClanInfoUI(wish.clanName);
        else if (Company.state != ClanData.State.Join) SetViewAndInitUI(CLAN_VIEW_TYPE.CLAN_LIST);
        else SetViewAndInitUI(room == CLAN_VIEW_TYPE.NONE ? CLAN_VIEW_TYPE.MY_CLAN : room);
    }

    void OnClickDivision(CLAN_VIEW_TYPE room)
    {
        if (room != curViewType || MemberView.IsOtherClan) SetViewAndInitUI(room);
    }

    void Turn(CLAN_VIEW_TYPE type)
    {
        BuffDesc.Active = false;
        curViewType = type;
        foreach (var (i, room) in Rooms.Index()) room.Object.Active = i == (int)type;
        SetDivisionButtons();
    }

    void ChangeState(ClanData.State before, ClanData.State now)
    {
        if (now == ClanData.State.None && curViewType != CLAN_VIEW_TYPE.CLAN_LIST) SetViewAndInitUI(CLAN_VIEW_TYPE.CLAN_LIST);
        SetDivisionButtons();
    }

    /// <summary>Among the people of another company only the ways back are open.</summary>
    void SetDivisionButtons()
    {
        bool isIn = Company.state == ClanData.State.Join, isGuest = MemberView.IsOtherClan;
        bool[] open = [isIn && !isGuest, isIn && !isGuest, Company.state != ClanData.State.None || isGuest, isIn, true];
        foreach (var room in Rooms)
            foreach (var (type, door) in doors.Index()) room.Object.Part<Button>($"Tabs/Row/{door}").Usable = open[type];
    }

    internal static void Register() => ClanData.AttendanceChanged += () => NotificationBadges.Refresh("ClanButton");

    public sealed class InitData
    {
        public int viewType { get; set; } = -1;

        /// <summary>Whose members are to be seen.</summary>
        public string clanName { get; set; } = "";
    }
}
