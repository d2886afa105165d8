namespace Fablemarch.Lobby;

/// <summary>A screen of the lobby, or a page of one: it fades in and out, and has pages of its own above each other.</summary>
public sealed class UIView : Widget
{
    /// <summary>It is half there at once: from one bright screen to the next the player sees no night.</summary>
    const float AtFirst = 0.4f;

    readonly ViewStack pages;
    Coroutine fade;

    public UIView() => pages = new(this, page => page < ViewList.Count ? ViewList[page] : null);

    /// <summary>Gets what the screen is handed each time it is opened or come back to. The screen's own component sets it when it is created.</summary>
    public Action<string?>? InitAction { get; set; }

    /// <summary>Where it is set, whoever comes back finds the screen as he left it: what it was handed is an order,
    /// and carried out once. It renews what may have changed meanwhile.</summary>
    public Action? ReturnAction { get; set; }

    /// <summary>Closes what lies open on the screen; false when there is nothing, and the way back leads out of it.</summary>
    public Func<bool>? StepBack { get; set; }

    /// <summary>How long it fades in, in seconds.</summary>
    public float PlayTime { get; set; } = 0.3f;

    /// <summary>How long it fades out.</summary>
    public float HidePlayTime { get; set; }

    /// <summary>Whether the way back leads through its pages, or out of it at once.</summary>
    public bool CanPopView { get; set; } = true;

    /// <summary>Whether the first page lies below all others; else each has to be opened.</summary>
    public bool IsDefaultView { get => pages.HasGround; set => pages.HasGround = value; }

    public List<UIView> ViewList { get; set; } = [];

    public bool IsChangingView => pages.IsChanging;

    /// <summary>Answers how many seconds that takes.</summary>
    public float ShowAnimation()
    {
        Show();
        if (!Object.ActiveInScene) return 0;
        fade = Start(Fade(AtFirst, 1, PlayTime));
        return PlayTime;
    }

    /// <summary>At once.</summary>
    public float Show()
    {
        fade.Stop();
        Object.GetOrAdd<Group>().Alpha = 1;
        if (ViewList.Count > 0) pages.Current.Show();
        Object.Active = true;
        return 0;
    }

    /// <summary>Answers how many seconds that takes.</summary>
    public float HideAnimation()
    {
        if (!Object.ActiveInScene || HidePlayTime <= 0) return Hide();
        fade.Stop();
        fade = Start(Leave());
        return HidePlayTime;
    }

    /// <summary>At once.</summary>
    public float Hide()
    {
        Object.Active = false;
        return 0;
    }

    /// <summary>Opens a page above the one that is shown.</summary>
    public void PushView(int page, string? data = null) => pages.Push(page, data);

    /// <summary>The same at once; whoever comes back finds the page below as he left it.</summary>
    [FixedName] public void PushViewDirect(int page, string? data = null) => pages.Push(page, data, atOnce: true);

    /// <summary>Opens a page in place of all others.</summary>
    public void GoView(int page, string? data = null) => pages.Go(page, data);

    [FixedName] public void GoViewDirect(int page, string? data = null) => pages.Go(page, data, atOnce: true);

    /// <summary>Back by one page; false when the way back leads out of the screen.</summary>
    public bool DoPopView()
    {
        if ((CanPopView && pages.Pop()) || StepBack?.Invoke() == true) return true;
        pages.Clear();
        return false;
    }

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

    /// <summary>As one picture, so that nothing shines through what lies on it.</summary>
    IEnumerator<Wait> Fade(float from, float to, float length)
    {
        var group = Object.GetOrAdd<Group>();
        group.Whole = true;
        yield return Wait.Over(length, share => group.Alpha = float.Lerp(from, to, share), Ease.Out);
    }
}
