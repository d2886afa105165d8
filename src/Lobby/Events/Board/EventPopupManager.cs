namespace Fablemarch.Lobby;

/// <summary>The event board: a list of the running events, and the page of the selected one.</summary>
public sealed class EventPopupManager : Screen
{
    /// <summary>Names of the background pictures. Each opening of the board shows a random one.</summary>
    static readonly IReadOnlyList<string> rooms = ["scene/inn", "scene/kitchen", "scene/school"];

    /// <summary>The event that was selected last. Kept until the game is closed.</summary>
    static EVENT_KIND LAST_EVENT;

    static EventPopupManager? instance;

    Action? closeAction;

    public required Image Back { get; set; }

    public required Layout BannerParent { get; set; }

    /// <summary>Parent of the event pages. A page is created when it is first shown.</summary>
    public required SceneObject Pages { get; set; }

    /// <summary>Opens the event board with an event.</summary>
    public static void SetEvent(EVENT_KIND kind)
    {
        LAST_EVENT = kind;
        ShowWithCloseAction(null);
    }

    /// <summary>
    /// Opens the event board if a reward is ready. Called for the series of popups that opens on a new day.
    /// </summary>
    internal static void Greet(Action closed)
    {
        if (EventRecord.Instance.ClaimableEvents.FirstOrDefault() is var ripe and not EVENT_KIND.NONE)
        {
            LAST_EVENT = ripe;
            ShowWithCloseAction(closed);
        }
        else closed();
    }

    /// <summary>Opens the event board.</summary>
    /// <param name="closed">Called when the event board is closed. Called at once if no event is running.</param>
    public static void ShowWithCloseAction(Action? closed)
    {
        if (!EventRecord.Instance.ActiveEvents.Any()
            || UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.EVENT) is not { } board)
        {
            closed?.Invoke();
            return;
        }
        board.Get<EventPopupManager>()!.Open(closed);
    }

    /// <summary>Updates the event board. If the selected event has ended, another one is shown.</summary>
    public static void RefreshUI() => instance.OrNull()?.SetEventPage(LAST_EVENT);

    public void Leave()
    {
        Object.Active = false;
        var closed = closeAction;
        closeAction = null;
        closed?.Invoke();
    }

    /// <summary>Follows a link to another screen, with which the event board disappears.</summary>
    public void Follow(Action link) => UIViewManager.Instance.Follow(Object.Get<Popup>()!, link, Leave);

    protected override void OnCreate()
    {
        instance = this;
        Object.Add<Popup>().CloseAction = Leave;
    }

    protected override void OnShow()
    {
        Back.Sprite = Resources.Load<Sprite>(Loop.VisualDice.Pick(rooms));
        SetEventPage(LAST_EVENT);
        EventRecord.Instance.Told += ShowBills;
    }

    protected override void OnHide() => EventRecord.Instance.Told -= ShowBills;

    void ShowBills() => BannerParent.Show(EventRecord.Instance.ActiveEvents.ToList(), ShowBill);

    void Open(Action? closed)
    {
        closeAction = closed;
        if (Running) SetEventPage(LAST_EVENT);
        else Object.Active = true;
    }

    void SetEventPage(EVENT_KIND wanted)
    {
        var running = EventRecord.Instance.ActiveEvents.ToList();
        if (running.Count == 0)
        {
            Leave();
            return;
        }
        LAST_EVENT = running.Contains(wanted) ? wanted : running[0];
        ShowBills();
        string name = LAST_EVENT.ToString();
        if (Pages.Find(name) == null)
            Loop.Assets.Load<SceneObject>($"templates/lobby/event/pages/{name.ToLowerInvariant()}")!.Copy(Pages).Name =
                name;
        foreach (var page in Pages.Children) page.Active = page.Name == name;
    }

    void ShowBill(SceneObject bill, EVENT_KIND kind)
    {
        bill.Part<Image>("Paper").Sprite = Resources.Load<Sprite>(kind == LAST_EVENT ? "event/bill_on" : "event/bill");
        bill.Part<Image>("Icon").Sprite = Resources.Load<Sprite>(Icon(kind));
        bill.Part("New").Active = EventRecord.Instance.ClaimableEvents.Contains(kind);
        bill.Part<Label>("Title").Key = $"EVENT_TITLE_{(int)kind}";
        bill.Get<Button>()!.Tapped = () => Choose(kind);
    }

    void Choose(EVENT_KIND kind)
    {
        if (kind == LAST_EVENT || !TopPanel.IsToday()) return;
        SetEventPage(kind);
        SlideIn.Play(Pages);
    }

    internal static string Icon(EVENT_KIND kind) => kind switch
    {
        EVENT_KIND.APRIL_FOOL => "etc/icon_event_fool",
        EVENT_KIND.STRATEGY => "nav/book",
        EVENT_KIND.JOE_TRADE => "nav/convert",
        EVENT_KIND.TRESURE_HUNT => "etc/icon_joe_treasure",
        EVENT_KIND.JPN_WORLD_CLEAR => "nav/gift",
        EVENT_KIND.JPN_DAZO_PRESENT => "etc/box_dazo_event",
        EVENT_KIND.BINGO => "event/patches",
        EVENT_KIND.MONITORING_ROBOT => "nav/copy_look",
        EVENT_KIND.REVIEW => "nav/write",
        EVENT_KIND.PUSH => "nav/message",
        _ => "message/icon_m_event",
    };

    internal static void Register() =>
        UIPopupManager.EventPopupOpened += board => board.Get<EventPopupManager>()!.Open(null);

    internal static void ResetStatics()
    {
        LAST_EVENT = default;
        instance = null;
    }
}
