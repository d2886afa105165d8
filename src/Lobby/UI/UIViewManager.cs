namespace Fablemarch.Lobby;

/// <summary>
/// Manages the screens of the lobby. It shows one at a time above the main screen, which always lies at the bottom.
/// Each screen is a template with a <see cref="UIView"/>, created when it is first needed.
/// </summary>
public sealed class UIViewManager : Screen
{
    /// <summary>
    /// Name of the template of each <see cref="View"/>: "BookView" for <see cref="View.book"/>, with a few exceptions.
    /// </summary>
    static readonly IReadOnlyList<string> viewnames = [.. Enum.GetNames<View>().Select(name => name switch
    {
        nameof(View.main) => "MainViews",
        nameof(View.hero) => "HeroBookView",
        nameof(View.conquest_main) => "ConquestMainView",
        nameof(View.weekly_reward) => "RewardView",
        nameof(View.click_school) => "ClickSchoolView",
        _ => $"{char.ToUpperInvariant(name[0])}{name[1..]}View",
    })];

    /// <summary>
    /// Sync rate (overall progress of the player) from which some screens are created together with the lobby, because
    /// experienced players use them at every visit.
    /// </summary>
    const int SyncForPrebuilding = 20;

    /// <summary>These screens are created together with the lobby for experienced players.</summary>
    static readonly IReadOnlyList<View> preBuilt = [View.message, View.WarIsland, View.clan];

    /// <summary>
    /// Order of the canvas of <see cref="Page"/>: between the screens and the top bar, or in front of popups if one of
    /// them is a part of the page.
    /// </summary>
    const int PageOrder = 39, PopupPageOrder = 101;

    static UIViewManager? instance;

    readonly UIView?[] ViewList = new UIView?[viewnames.Count];
    readonly ViewStack views;
    Popup? followed; // Popup with the link that the player has followed, until the next screen is there.
    Action? whenFollowed;

    public UIViewManager() => views = new(this, view => GetUIView((View)view)) { Turned = ShowWay };

    /// <summary>
    /// The screen manager of the lobby. Throws if the lobby was never open. Code that may run in a battle changes
    /// screens with the methods of <see cref="GameMaster"/> instead.
    /// </summary>
    public static UIViewManager Instance => !ReferenceEquals(instance, null)
        ? instance
        : throw new InvalidOperationException(
            "The lobby was never open: GameMaster.Instance.SceneToUIFlow(View.main) leads there, in a test EnterView(View.main).");

    public static bool IsOpen => instance != null;

    /// <summary>
    /// Names of the templates of the main screen and of the screens that are created together with it.
    /// </summary>
    internal static IEnumerable<string> FirstTemplates =>
        from view in preBuilt.Prepend(View.main) select viewnames[(int)view];

    /// <summary>Parent of all screens.</summary>
    public required SceneObject Views { get; set; }

    /// <summary>
    /// Background behind every screen except the lobby's main screen and screens with a camera of their own.
    /// </summary>
    public required SceneObject Behind { get; set; }

    /// <summary>Shows the previous screen as a page that turns over.</summary>
    public required Afterimage Page { get; set; }

    public bool IsChangingView() => views.IsChanging;

    /// <summary>Whether a screen or a page of it is opening.</summary>
    internal bool IsTurning => views.IsChanging || views.Current.IsChangingView;

    /// <summary>
    /// Whether the player still sees the previous screen or page while another one is opening, so that going back has
    /// to wait.
    /// </summary>
    internal bool IsLoading => views.IsLoading || views.Current.IsLoadingPage;

    public bool IsMain() => views.Now == 0;

    public View NowView() => (View)views.Now;

    /// <summary>Returns a screen, and creates it if needed.</summary>
    public UIView GetUIView(View view)
    {
        ref var known = ref ViewList[(int)view];
        if (known != null) return known;
        var template = Resources.Load<SceneObject>(viewnames[(int)view])!;
        template.Active = false; // The screen's OnCreate runs when it is first shown: by then the whole lobby exists.
        return known = template.Copy(Views).GetOrAdd<UIView>();
    }

    /// <summary>
    /// Opens a screen above the current one and passes data to it. If that screen is already shown, it only takes the
    /// data.
    /// </summary>
    public void PushView(View view, string? data = null)
    {
        if (!views.Interrupt((int)view, data)) return;
        if (views.Now != (int)view) Open(view, data, views.Push((int)view, data));
        else if (data != null) views.Update(data);
    }

    /// <summary>
    /// Opens a screen above the current one. When the player returns, the current screen receives <c>save</c> as its
    /// data.
    /// </summary>
    [FixedName] public void SaveDataPushView(string? save, View view, string? data = null)
    {
        if (!views.Interrupt((int)view, data)) return;
        views.Keep(save);
        Open(view, data, views.Push((int)view, data));
    }

    /// <summary>Goes back by one page or screen.</summary>
    public void PopView()
    {
        if (!IsLoading && !views.Current.DoPopView()) views.Pop();
    }

    /// <summary>Opens a screen in place of all others.</summary>
    public void GoView(View view, string? data = null) => Open(view, data, views.Go((int)view, data));

    /// <summary>
    /// Opens one page of a screen in place of all others. Going back leads to the lobby's main screen.
    /// </summary>
    /// <param name="data">Data that name the page; null for a screen without pages.</param>
    /// <param name="whenBack">Called when the player has gone back from the page.</param>
    public void GoPage(View view, string? data, Action? whenBack = null) =>
        Open(view, data, views.Go((int)view, data, isPageOnly: true, whenBack: whenBack));

    /// <summary>
    /// Follows a link in a popup. If the link leads to another screen, the popup stays visible until that screen has
    /// loaded, and then turns over with the previous screen. Popups behind it would cover the new screen, so they
    /// close. If the link doesn't lead to another screen, only the popup itself closes.
    /// </summary>
    /// <param name="left">Called when the popup is hidden.</param>
    public void Follow(Popup popup, Action link, Action? left = null)
    {
        var behind = PopupManager.Instance.FindBeside(popup);
        (followed, whenFollowed) = (popup, left);
        link();
        if (followed != null && !IsLoading)
        {
            (followed, whenFollowed) = (null, null);
            popup.Leave(left);
            return;
        }
        foreach (var other in behind) other.Close();
        if (followed != null) popup.LeaveWithScreen(left); // Otherwise the screen has already changed.
    }

    public void GoMain()
    {
        if (views.GoDown()) OnOpened(View.main, null);
    }

    public void MainViewInitAction(string? data)
    {
        if (IsMain()) views.Current.InitAction?.Invoke(data);
    }

    [FixedName] public void ClearViewData() => views.Clear();

    /// <summary>
    /// Goes back by one step, like the back button of the top bar. Title bars of screens and popups call this.
    /// </summary>
    public void GoBack() => TopPanel.Instance.OnClickBackButton();

    public void OpenOptions() => TopPanel.Instance.OnClickSetupButton();

    protected override void OnCreate()
    {
        instance = this;
        views.Background = Behind;
        views.Companions = () => followed.OrNull() is { } popup
            ? [TopPanel.Instance.Object, popup.Object]
            : [PopupAlarmManager.Instance.Notification];
        var user = UserData.Instance;
        if (user.GetSyncRate(user.Exp) >= SyncForPrebuilding)
            foreach (var view in preBuilt) GetUIView(view);
    }

    /// <summary>Opens the first screen that a player sees when he comes to the lobby from another scene.</summary>
    internal void Enter(View view, string? data)
    {
        if (view != View.main) GoView(view, data);
        else if (!IsMain()) GoMain();
        else
        {
            views.Current.Show();
            MainViewInitAction(data);
        }
    }

    protected override void OnFrame()
    {
        if (followed != null && !IsLoading) HideFollowed(); // The screen has failed to open.
    }

    static void Open(View view, string? data, bool isOpening)
    {
        if (isOpening) OnOpened(view, data);
    }

    static void OnOpened(View view, string? data)
    {
        FirebaseAnalytics.Instance.SendView(GameMaster.Instance.LoadedScene.Name(), $"{view}");
        TutorialTriggers.OnViewOpened(view, data);
    }

    void HideFollowed()
    {
        var (popup, left) = (followed.OrNull(), whenFollowed);
        (followed, whenFollowed) = (null, null);
        if (popup == null) return;
        popup.LeaveWithScreen(left);
        popup.FinishLeaving();
    }

    void ShowWay()
    {
        Page.Object.Parent!.Get<Canvas>()!.Order = followed == null ? PageOrder : PopupPageOrder;
        HideFollowed();
        SoundManager.instance.Visit(
            NowView() switch { View.relayStation => "BGM_Yarn", View.book => "BGM_Story", _ => null });
        Behind.Active = !IsMain() && views.Current.Object.GetBelow<Camera>(hiddenToo: true) == null;
        if (IsMain()) TopPanel.SetBackButtonHide();
        else if (NowView() == View.tutorialHeroSelect) TopPanel.SetEtcAndBackButtonHide();
        else TopPanel.SetBackButtonShowAnimation();
    }

    internal static void ResetStatics() => instance = null;
}
