namespace Fablemarch.Lobby;

/// <summary>
/// Stack of screens, or of pages of one screen, that were opened above each other. A request ends the change that is
/// running: the player may press a button of a screen that is still appearing, or another button while the first one's
/// screen is still loading.
/// </summary>
/// <param name="owner">Component that runs the changes as coroutines.</param>
/// <param name="viewOf">Returns the view with a number, or null if there is none.</param>
sealed class ViewStack(Component owner, Func<int, UIView?> viewOf)
{
    /// <summary>
    /// Longest time in seconds for which a screen is delayed while its figures, its places and what its
    /// <see cref="IEarlyLoader"/> names are loaded.
    /// </summary>
    const float LongestDelay = 0.2f;

    readonly List<Opened> opened = [];
    readonly List<Opened> before = []; // The stack before the last change.
    UIView? current;
    Coroutine changing;
    Stage stage;

    /// <summary>Part of a change.</summary>
    enum Stage
    {
        None,

        /// <summary>The next view is loading. The player still sees the previous one, and can use it.</summary>
        Loading,

        /// <summary>The next view takes the place of the previous one.</summary>
        Replacing,

        /// <summary>The player can already use the next view, while the previous one disappears.</summary>
        Appearing,
    }

    /// <summary>An open view.</summary>
    /// <param name="Data">Data that was passed to the view.</param>
    /// <param name="IsKept">Whether the view is left as it is when the player returns.</param>
    /// <param name="IsOwed">
    /// Whether the view must get its own data again when the player returns, because it has shown something else
    /// meanwhile or <see cref="Keep"/> has replaced the data.
    /// </param>
    /// <param name="IsPageOnly">Value for <see cref="UIView.IsPageOnly"/>.</param>
    /// <param name="WhenBack">Called when the player has gone back from the view. Null for nothing.</param>
    sealed record Opened(int View, string? Data, bool IsKept = false, bool IsOwed = false, bool IsPageOnly = false,
        Action? WhenBack = null);

    /// <summary>The previous view, as the player saw it last.</summary>
    /// <param name="View">Object of the view.</param>
    /// <param name="Page">
    /// Shows it as a page that turns over. Null if it fades, because the next view has the same scenery.
    /// </param>
    /// <param name="Scenery">Picture of the world behind the view; null if it had none.</param>
    sealed record Left(SceneObject View, DrawList Picture, Afterimage? Page, LivePicture? Scenery);

    /// <summary>Whether view 0 always lies at the bottom of the stack, without being opened.</summary>
    public bool HasGround { get; set; } = true;

    public UIView Current => current = current.OrNull() ?? viewOf(0)!;

    public bool IsChanging => stage != Stage.None;

    /// <summary>Whether a change has begun, but the player still sees the previous view.</summary>
    public bool IsLoading => stage is Stage.Loading or Stage.Replacing;

    /// <summary>Number of the current view; 0 if none was opened.</summary>
    public int Now => opened.Count > 0 ? opened[^1].View : 0;

    /// <summary>Number of views that were opened above each other, without view 0 if it always lies below.</summary>
    public int Count => opened.Count;

    /// <summary>
    /// Background that is shown behind views without scenery. Set it only if the views fill the screen: what is behind
    /// a view then leaves together with it.
    /// </summary>
    public SceneObject? Background { get; set; }

    /// <summary>
    /// Returns the objects in front of the current view that leave with it, such as a notification. Null stands for
    /// none.
    /// </summary>
    public Func<IEnumerable<SceneObject?>> Companions { get; set; } = static () => [];

    /// <summary>Called when the current view has changed, before the new one is shown.</summary>
    public Action Turned { get; set; } = () => { };

    /// <summary>
    /// Ends a running change, so that a view can be opened. If the player hasn't seen the next view yet, the stack
    /// becomes what it was before. Returns false if the view is already being opened with these data, or if the request
    /// comes from a view that is just being shown: the caller must then ignore it.
    /// </summary>
    public bool Interrupt(int view, string? data)
    {
        if (stage == Stage.Replacing) return false;
        if (IsChanging && Now == view && (opened.Count == 0 || opened[^1].Data == data)) return false;
        EndChange();
        return true;
    }

    /// <summary>Opens a view above the current one. Returns false if the request is ignored.</summary>
    /// <param name="atOnce">Whether the views change without a fade, also on the way back.</param>
    public bool Push(int view, string? data, bool atOnce = false)
    {
        if (!Interrupt(view, data) || viewOf(view) is not { } to) return false;
        if (opened.Count > 0) opened[^1] = opened[^1] with { IsKept = atOnce };
        for (int i = 0; i < opened.Count; i++)
            if (opened[i].View == view) opened[i] = opened[i] with { IsOwed = true };
        opened.Add(new(view, data));
        Change(to, opened[^1], atOnce);
        return true;
    }

    /// <summary>Passes other data to the current view, as if it was opened with them.</summary>
    public void Update(string data)
    {
        if (IsChanging || opened.Count == 0) return;
        EndChange();
        opened[^1] = opened[^1] with { Data = data };
        Change(Current, opened[^1], atOnce: true);
    }

    /// <summary>Replaces the data that the current view receives when the player returns to it.</summary>
    public void Keep(string? data)
    {
        if (!IsChanging && opened.Count > 0) opened[^1] = opened[^1] with { Data = data, IsOwed = true };
    }

    /// <summary>Goes back to the view below. Returns false if there is none.</summary>
    public bool Pop()
    {
        if (IsLoading || opened.Count <= (HasGround ? 0 : 1)) return false;
        EndChange();
        var whenBack = opened[^1].WhenBack;
        opened.RemoveAt(opened.Count - 1);
        var below = opened.Count > 0 ? opened[^1] : null;
        Change(viewOf(Now)!, below is { IsKept: false } ? below : null, atOnce: below is { IsKept: true },
            isBack: true, whenBack);
        return true;
    }

    /// <summary>Opens a view in place of all others. Returns false if the request is ignored.</summary>
    /// <param name="isPageOnly">Value for <see cref="UIView.IsPageOnly"/>.</param>
    /// <param name="whenBack">Called when the player has gone back from the view.</param>
    public bool Go(int view, string? data, bool atOnce = false, bool isPageOnly = false, Action? whenBack = null)
    {
        if (!Interrupt(view, data) || viewOf(view) is not { } to) return false;
        var wanted = new Opened(view, data, IsPageOnly: isPageOnly, WhenBack: whenBack);
        opened.Clear();
        if (view != 0 || !HasGround) opened.Add(wanted);
        Change(to, wanted, atOnce);
        return true;
    }

    /// <summary>Goes back to view 0, which is left as it is.</summary>
    public bool GoDown()
    {
        if (!Interrupt(0, null) || Now == 0) return false;
        opened.Clear();
        Change(viewOf(0)!, null, atOnce: false, isBack: true);
        return true;
    }

    /// <summary>
    /// Shows view 0 without a fade and without passing data to it. Used while the stack itself isn't visible.
    /// </summary>
    public void Reset()
    {
        changing.Stop();
        if (!HasGround || viewOf(0) is not { } ground || Current == ground) return;
        opened.Clear();
        Current.Hide();
        current = ground;
        ground.Show();
    }

    /// <summary>Empties the stack. The current view stays visible.</summary>
    public void Clear()
    {
        changing.Stop();
        opened.Clear();
    }

    /// <summary>Ends a running change, and remembers the stack in case that the next one doesn't get far.</summary>
    void EndChange()
    {
        changing.Stop();
        before.Clear();
        before.AddRange(opened);
    }

    void Change(UIView to, Opened? handed, bool atOnce, bool isBack = false, Action? whenBack = null)
    {
        if (owner.Object.ActiveInScene)
        {
            var steps = owner.Start(Changing(to, handed, atOnce, isBack, whenBack));
            if (!steps.Ended) changing = steps; // A faulty view has already led to the next change.
        }
        // Coroutines don't run on a hidden object, so it can't fade.
        else for (var steps = Changing(to, handed, atOnce: true, isBack, whenBack); steps.MoveNext();) { }
    }

    IEnumerator<Wait> Changing(UIView to, Opened? handed, bool atOnce, bool isBack, Action? whenBack)
    {
        stage = Stage.Loading;
        bool isHanded = true, isKept = isBack && handed is { IsOwed: false };
        try
        {
            if (!atOnce && to != current.OrNull())
            {
                string? data = isKept ? null : handed?.Data;
                for (float waited = 0; waited < LongestDelay && !IsLoaded(to, data); waited += to.Clock.RealDelta)
                    yield return Wait.Frame;
            }
            Left? left = null;
            if (current.OrNull() is { } from && from != to)
            {
                if (!atOnce && from.HidePlayTime == 0 && from.Object.ActiveInScene) left = Capture(from, to);
                stage = Stage.Replacing;
                if (atOnce) from.Hide();
                else if (from.HideAnimation() is > 0 and var leaving) yield return Wait.Seconds(leaving);
            }
            stage = Stage.Replacing;
            current = to;
            // The player may have left it by a link, without closing them.
            if (handed != null && !isKept)
            {
                to.CloseAllPages();
                to.IsPageOnly = handed.IsPageOnly;
            }
            Turned();
            float coming = atOnce ? to.Show() : Show(to, left, isBack);
            isHanded = handed == null || Hand(to, handed.Data, isKept);
            if (!to.HasOpenPage) to.IsPageOnly = false; // The data named none, so the player sees the first page.
            stage = Stage.Appearing;
            whenBack?.Invoke();
            if (coming > 0 && isHanded) yield return Wait.Seconds(coming);
        }
        finally
        {
            if (stage == Stage.Loading)
            {
                opened.Clear();
                opened.AddRange(before);
            }
            before.Clear();
            stage = Stage.None;
        }
        if (!isHanded) GoDown();
    }

    /// <summary>Captures a view that is about to be replaced, with everything that leaves together with it.</summary>
    Left Capture(UIView from, UIView to)
    {
        List<SceneObject> shown = [from.Object];
        if (Background.OrNull() is { Active: true } behind) shown.Insert(0, behind);
        foreach (var companion in Companions())
            if (companion.OrNull() is { } there) shown.Add(there);
        var picture = Interface.Get(from.Loop).Capture([.. shown]);
        bool turns = UIViewManager.IsOpen && (Background != null || HasScenery(from) || HasScenery(to));
        return new(from.Object, picture, turns ? UIViewManager.Instance.Page : null,
            turns && Background.OrNull() is not { Active: true } ? from.Loop.View.Capture() : null);
    }

    /// <summary>
    /// Shows a view while the picture of the previous one disappears. Returns the duration in seconds.
    /// </summary>
    static float Show(UIView view, Left? left, bool isBack)
    {
        if (left is not { Picture.Pieces: > 0 }) return view.ShowAnimation();
        if (left.Page == null) return view.ShowAfter(left.Picture);
        if (!isBack || !left.Page.TurnBack(view.Object, left.Picture, left.Scenery))
            left.Page.TurnPage(left.Picture, isBack, left.Scenery, left.View);
        view.Show();
        return view.PlayTime;
    }

    static bool HasScenery(UIView view) => view.Object.GetBelow<Camera>(hiddenToo: true) != null;

    static bool IsLoaded(UIView view, string? data)
    {
        bool hasScene = Prepare(view.Object);
        return (view.Object.Get<IEarlyLoader>()?.IsLoaded(data) ?? true) && hasScene;
    }

    /// <summary>
    /// Starts to build the figures and places below an object that is still hidden. Returns whether all can be drawn.
    /// </summary>
    static bool Prepare(SceneObject hidden)
    {
        var meshes = hidden.Loop.Meshes;
        bool isReady = (hidden.Get<Figure>()?.Model is not { } model || meshes.Prepare(model))
            & (hidden.Get<StageView>()?.Stage is not { } stage || meshes.Prepare(stage));
        foreach (var child in hidden.Children)
            if (child.Active) isReady &= Prepare(child);
        return isReady;
    }

    /// <summary>
    /// Passes the data to the view. Returns false if the view fails: the caller then returns to view 0, so that one
    /// faulty view doesn't block the others.
    /// </summary>
    static bool Hand(UIView view, string? data, bool isKept)
    {
        try
        {
            if (isKept && view.ReturnAction is { } renew) renew();
            else view.InitAction?.Invoke(data);
            return true;
        }
        catch (Exception fault)
        {
            view.Loop.Log.Fault(fault, view);
            return false;
        }
    }
}
