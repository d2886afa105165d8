namespace Fablemarch.Lobby;

/// <summary>
/// A screen of the lobby, or a page of a screen. It fades in and out, and can have pages that open above each other.
/// </summary>
public sealed class UIView : Widget
{
    /// <summary>
    /// Opacity at which a screen begins to fade in. It is not 0, so that the picture doesn't turn dark between two
    /// bright screens.
    /// </summary>
    const float StartOpacity = 0.4f;

    /// <summary>
    /// Order of the canvas that shows the previous screen: in front of all screens, behind the top bar.
    /// </summary>
    const int FrontOrder = 39;

    /// <summary>Seconds for which the previous screen fades in front of the next one.</summary>
    const float LeavingSeconds = 0.2f;

    readonly ViewStack pages;
    Coroutine fade;

    public UIView() => pages = new(this, page => page < ViewList.Count ? ViewList[page] : null);

    /// <summary>
    /// Receives the data that is passed to the screen each time the player opens it or returns to it. The screen's own
    /// component sets it in OnCreate.
    /// </summary>
    public Action<string?>? InitAction { get; set; }

    /// <summary>
    /// Replaces <see cref="InitAction"/> when the player returns to the screen, which then stays as he left it. If the
    /// screen has received other data meanwhile, <see cref="InitAction"/> is called nevertheless.
    /// </summary>
    public Action? ReturnAction { get; set; }

    /// <summary>
    /// Closes an open part of the screen, such as a panel. Returns false if nothing is open: the player then leaves the
    /// screen.
    /// </summary>
    public Func<bool>? StepBack { get; set; }

    /// <summary>Seconds that the screen takes to fade in.</summary>
    public float PlayTime { get; set; } = 0.3f;

    /// <summary>Seconds that the screen takes to fade out.</summary>
    public float HidePlayTime { get; set; }

    /// <summary>Whether going back closes the pages one by one. If false, it leaves the screen at once.</summary>
    public bool CanPopView { get; set; } = true;

    /// <summary>
    /// Whether the screen was opened only for the page that its data name. Going back from this page then leaves the
    /// screen, because the player hasn't come through its first page.
    /// </summary>
    internal bool IsPageOnly { get; set; }

    /// <summary>Whether a page lies above the first one.</summary>
    internal bool HasOpenPage => pages.Count > 0;

    /// <summary>Whether the first page always lies below the others. If false, it has to be opened like them.</summary>
    public bool IsDefaultView { get => pages.HasGround; set => pages.HasGround = value; }

    public List<UIView> ViewList { get; set; } = [];

    public bool IsChangingView => pages.IsChanging;

    /// <summary>Whether a page is about to open, while the player still sees the previous one.</summary>
    internal bool IsLoadingPage => pages.IsLoading;

    /// <summary>
    /// Fades the screen in. If it is already visible, its previous contents fade out. Returns the duration in seconds.
    /// </summary>
    public float ShowAnimation()
    {
        if (Object.ActiveInScene && Interface.CaptureSeen(Object) is { Pieces: > 0 } before) return ShowAfter(before);
        Show();
        if (!Object.ActiveInScene) return 0;
        fade = Start(Fade(StartOpacity, 1, PlayTime));
        return PlayTime;
    }

    /// <summary>Shows the screen while a picture of the previous one fades. Returns the duration in seconds.</summary>
    internal float ShowAfter(DrawList before)
    {
        Show();
        if (!Object.ActiveInScene) return 0;
        Afterimage.FadeInFrontOf(Object, before, FrontOrder, LeavingSeconds);
        return PlayTime;
    }

    /// <summary>Shows the screen without a fade. Returns 0, the duration in seconds.</summary>
    public float Show()
    {
        fade.Stop();
        Object.GetOrAdd<Group>().Alpha = 1;
        if (ViewList.Count > 0) pages.Current.Show();
        Object.Active = true;
        return 0;
    }

    /// <summary>Fades the screen out. Returns the duration in seconds.</summary>
    public float HideAnimation()
    {
        if (!Object.ActiveInScene || HidePlayTime <= 0) return Hide();
        fade.Stop();
        fade = Start(Leave());
        return HidePlayTime;
    }

    /// <summary>Hides the screen without a fade. Returns 0, the duration in seconds.</summary>
    public float Hide()
    {
        Object.Active = false;
        return 0;
    }

    /// <summary>Opens a page above the current one.</summary>
    public void PushView(int page, string? data = null) => pages.Push(page, data);

    /// <summary>
    /// Opens a page above the current one without a fade. When the player returns, he finds the current page as he left
    /// it.
    /// </summary>
    [FixedName] public void PushViewDirect(int page, string? data = null) => pages.Push(page, data, atOnce: true);

    /// <summary>Opens a page in place of all others.</summary>
    public void GoView(int page, string? data = null) => pages.Go(page, data);

    [FixedName] public void GoViewDirect(int page, string? data = null) => pages.Go(page, data, atOnce: true);

    /// <summary>
    /// Goes back by one page. Returns false if there is nothing to close: the player then leaves the screen.
    /// </summary>
    public bool DoPopView()
    {
        bool leaves = !CanPopView || (IsPageOnly && pages.Count <= 1);
        if ((!leaves && pages.Pop()) || StepBack?.Invoke() == true) return true;
        pages.Clear();
        return false;
    }

    /// <summary>Shows the first page without a fade.</summary>
    public void CloseAllPages() => pages.Reset();

    [FixedName] public void ClearViewData() => pages.Clear();

    protected override void OnCreate()
    {
        foreach (var page in ViewList) page.Object.Active = page == pages.Current;
    }

    IEnumerator<Wait> Leave()
    {
        yield return Wait.For(Fade(1, 0, HidePlayTime));
        Object.Active = false;
    }

    /// <summary>Fades the screen as one picture, so that no element shows through another that lies on it.</summary>
    IEnumerator<Wait> Fade(float from, float to, float length)
    {
        var group = Object.GetOrAdd<Group>();
        group.Whole = true;
        yield return Wait.Over(length, share => group.Alpha = float.Lerp(from, to, share), Ease.Out);
    }
}
