using System.Text.Json;
using Fablemarch.Game.Net.Http;
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Lobby;

/// <summary>Pages about the player's clan, one at a time. A player without a clan sees the list of clans.</summary>
public sealed class ClanView : Screen
{
    /// <summary>Distance between a part of the page and its explanation.</summary>
    const float TextGap = 6;

    /// <summary>Height of the explanation above and below its text.</summary>
    const float Border = 34;

    public enum CLAN_VIEW_TYPE { NONE = -1, RESEARCH, FRIENDLY, MEMBER, MY_CLAN, CLAN_LIST }

    /// <summary>Names of the buttons that lead from page to page, by <see cref="CLAN_VIEW_TYPE"/>.</summary>
    static readonly IReadOnlyList<string> buttonNames = ["Research", "Friendly", "Member", "Main", "List"];

    CLAN_VIEW_TYPE curViewType = CLAN_VIEW_TYPE.NONE;
    ClanData.State stateWhenLeft;

    /// <summary>Marks on the buttons to the members, one for each page.</summary>
    SceneObject[] memberMarks = [];

    public required ClanResearchView ResearchView { get; set; }
    public required ClanFriendlyView FriendlyView { get; set; }
    public required ClanInfoView MemberView { get; set; }
    public required ClanMainView MainView { get; set; }
    public required ClanGuestView ClanListView { get; set; }
    public required SceneObject BuffDesc { get; set; }

    static ClanData Clan => ClanData.Instance;

    /// <summary>Pages by <see cref="CLAN_VIEW_TYPE"/>.</summary>
    IReadOnlyList<Screen> Pages => [ResearchView, FriendlyView, MemberView, MainView, ClanListView];

    /// <summary>Returns the data that opens the view at one of its pages.</summary>
    public static string BuildInitData(CLAN_VIEW_TYPE page) =>
        JsonSerializer.Serialize(new InitData { viewType = (int)page });

    public void SetViewAndInitUI(CLAN_VIEW_TYPE page)
    {
        if (page == CLAN_VIEW_TYPE.MEMBER) InitClanInfoUI(Clan.clan_name);
        else OpenPage(page);
        // The opponent of an earlier visit may still be selected.
        if (page == CLAN_VIEW_TYPE.FRIENDLY) FriendlyView.CloseHeroLineupController();
    }

    /// <summary>Shows the members of any clan.</summary>
    public void InitClanInfoUI(string clan)
    {
        MemberView.InitClanInfo(clan);
        OpenPage(CLAN_VIEW_TYPE.MEMBER);
    }

    /// <summary>
    /// Asks a clan to accept the player. A public one does so at once and opens; a private one has to answer first.
    /// </summary>
    /// <param name="applied">Called after the player has read that he must wait.</param>
    internal void Join(long seq, string master, [Owned] Action applied) =>
        ClanJoin.Request(seq, WhileAlive((ClanJoin reply) =>
        {
            if (!reply.IsSucceed()) return;
            string text =
                Lang.Format(reply.visible ? "ClanSuccessVisible" : "ClanSuccessUnVisible", Lang.Escape(reply.name));
            Enter(reply.name, master, text, reply.visible ? null : applied);
        }));

    /// <summary>Creates a clan and opens it.</summary>
    internal void Found(string name, bool visible, [Owned] Action founded) =>
        ClanCreate.Request(name, visible, WhileAlive((ClanCreate reply) =>
        {
            if (!reply.IsSucceed()) return;
            founded();
            Enter(name, UserData.Instance.Nickname ?? "", Lang.MSG("ClanCreateSuccess"), applied: null);
        }));

    /// <summary>Explains a part of the page below it, or above it if there is no room, until the next touch.</summary>
    internal void Explain(Rect part, string title, string text)
    {
        var sheet = BuffDesc.Part<Rect>("Sheet");
        var page = Pages[(int)curViewType].Object.Get<Rect>()!.ScreenBox();
        var at = part.ScreenBox();
        var label = BuffDesc.Part<Label>("Sheet/BuffDescText");
        label.Text = $"<color=amberL>{title}</color>\n{text}";
        sheet.Size = new(sheet.Size.X, label.Measure(label.Rect.Size.X).Y + Border);
        float below = at.Bottom - page.Bottom - sheet.Size.Y - TextGap;
        float left = Math.Clamp(at.Left - page.Left, TextGap, page.Width - sheet.Size.X - TextGap);
        sheet.Offset = new(left, below >= TextGap ? below : at.Top - page.Bottom + TextGap);
        BuffDesc.Active = true;
    }

    protected override void OnCreate()
    {
        var view = Object.GetOrAdd<UIView>();
        view.InitAction = InitAction;
        view.ReturnAction = ApplyMissedChange;
        view.StepBack = StepBack;
        memberMarks = [.. Pages.Select(page => page.Object.Part("Tabs/Row/Member/Mark"))];
        foreach (var page in Pages)
            foreach (var (type, button) in buttonNames.Index())
                page.Object.Part<Button>($"Tabs/Row/{button}").Tapped = () => OnClickDivision((CLAN_VIEW_TYPE)type);
    }

    protected override void OnShow() => ClanData.ChangeStateEvent += ChangeState;

    protected override void OnHide()
    {
        ClanData.ChangeStateEvent -= ChangeState;
        stateWhenLeft = Clan.state;
        // The next visit begins with the usual animation, not with a turning page.
        foreach (var page in Pages) page.Object.Get<TweenPlayer>()!.First = "on";
    }

    /// <summary>
    /// Shows a badge on the tab "Members" while applications are open, if the player may decide on them.
    /// </summary>
    protected override void OnFrame()
    {
        bool isAsked = Clan.IsClanStaff && Clan.joinWaitCount > 0;
        foreach (var mark in memberMarks) mark.Active = isAsked;
    }

    /// <summary>
    /// Gives up the selected opponent of a friendly battle, or goes back from the members of another clan to the list
    /// of clans. Returns false if there is neither.
    /// </summary>
    bool StepBack()
    {
        if (FriendlyView.IsOpponentChosen) FriendlyView.CloseHeroLineupController();
        else if (curViewType == CLAN_VIEW_TYPE.MEMBER && MemberView.IsOtherClan)
            SetViewAndInitUI(CLAN_VIEW_TYPE.CLAN_LIST);
        else return false;
        return true;
    }

    /// <summary>
    /// Opens the requested page. Without a request, opens the page that the player has used most recently.
    /// </summary>
    void InitAction(string? data)
    {
        var wish = data is { Length: > 0 } ? JsonSerializer.Deserialize<InitData>(data)! : null;
        var page = (CLAN_VIEW_TYPE)(wish?.viewType ?? (int)curViewType);
        // Leaves the page as it is, because it may show the members of another clan.
        if (wish == null && page == CLAN_VIEW_TYPE.MEMBER && MemberView.Object.Active) return;
        if (page == CLAN_VIEW_TYPE.MEMBER && wish is { clanName: not "" }) InitClanInfoUI(wish.clanName);
        else if (Clan.state != ClanData.State.Join) SetViewAndInitUI(CLAN_VIEW_TYPE.CLAN_LIST);
        else SetViewAndInitUI(page == CLAN_VIEW_TYPE.NONE ? CLAN_VIEW_TYPE.MY_CLAN : page);
    }

    void Enter(string name, string master, string text, Action? applied)
    {
        Clan.setClanData(name, master, applied != null);
        PopupMessage.MSG(null, "", text, modal: true, applied ?? (() => SetViewAndInitUI(CLAN_VIEW_TYPE.MY_CLAN)));
    }

    void OnClickDivision(CLAN_VIEW_TYPE page)
    {
        // He is already looking at the members of a clan.
        if (page == CLAN_VIEW_TYPE.MEMBER && Clan.state == ClanData.State.None) return;
        if (page != curViewType || MemberView.IsOtherClan) SetViewAndInitUI(page);
        else if (page == CLAN_VIEW_TYPE.CLAN_LIST) ClanListView.Reload();
    }

    void OpenPage(CLAN_VIEW_TYPE type)
    {
        BuffDesc.Active = false;
        bool isBack = curViewType != CLAN_VIEW_TYPE.NONE && GetTab(type) < GetTab(curViewType);
        curViewType = type;
        var next = Pages[(int)type];
        var before = next.Running ? null : CapturePage();
        foreach (var page in Pages)
        {
            page.Object.Get<TweenPlayer>()!.First = before != null ? "turn" : "on";
            page.Object.Active = page == next;
        }
        if (before != null) next.Object.Part<Afterimage>("TurningPage/Page").TurnPage(before, isBack);
        SetDivisionButtons();
    }

    /// <summary>Returns the place of a page's tab, counted from the left.</summary>
    int GetTab(CLAN_VIEW_TYPE page) => MainView.Object.Part($"Tabs/Row/{buttonNames[(int)page]}").SiblingIndex;

    /// <summary>Returns a picture of the open page without the tabs; null if none is open.</summary>
    DrawList? CapturePage()
    {
        if (Pages.FirstOrDefault(static page => page.Running) is not { } shown) return null;
        List<SceneObject> parts = [];
        foreach (var part in shown.Object.Children)
            if (part.Name != "Tabs") parts.Add(part);
        return Interface.Capture([.. parts]);
    }

    /// <summary>The player may have been accepted or dismissed while he saw another screen.</summary>
    void ApplyMissedChange()
    {
        if (Clan.state != stateWhenLeft) ChangeState(stateWhenLeft, Clan.state);
    }

    void ChangeState(ClanData.State before, ClanData.State now)
    {
        if (now == ClanData.State.None && curViewType != CLAN_VIEW_TYPE.CLAN_LIST)
            SetViewAndInitUI(CLAN_VIEW_TYPE.CLAN_LIST);
        SetDivisionButtons();
    }

    /// <summary>
    /// Enables the buttons of the pages that can be opened. From the members of another clan, only the ways back are
    /// open.
    /// </summary>
    void SetDivisionButtons()
    {
        bool isIn = Clan.state == ClanData.State.Join, isGuest = MemberView.IsOtherClan;
        bool[] open = [isIn && !isGuest, isIn && !isGuest, Clan.state != ClanData.State.None || isGuest, isIn, true];
        foreach (var page in Pages)
            foreach (var (type, button) in buttonNames.Index())
                page.Object.Part<Button>($"Tabs/Row/{button}").Usable = open[type];
    }

    internal static void Register()
    {
        ClanData.AttendanceChanged += () => NotificationBadges.Refresh("ClanButton");
        ClanAnswer.Received += static said =>
            PopupAlarm.SHOW_TOP_PARENT(said.clan_name, Lang.MSG(said.joined ? "CLAN_ACCEPTED" : "CLAN_DECLINED"),
                isOkButton: true, UIViewManager.IsOpen ? Visit : null);

        static void Visit()
        {
            if (!UIViewManager.IsOpen || UIViewManager.Instance.IsChangingView()) return;
            UIViewManager.Instance.PushView(View.clan, BuildInitData(CLAN_VIEW_TYPE.NONE));
        }
    }

    public sealed class InitData
    {
        public int viewType { get; set; } = -1;

        /// <summary>Name of the clan whose members are shown; empty for none.</summary>
        public string clanName { get; set; } = "";
    }
}
