namespace Fablemarch.Lobby;

/// <summary>
/// Screens, or pages of one, that were opened above each other. One change at a time: what is asked for meanwhile is dropped,
/// so that nothing opens twice.
/// </summary>
/// <param name="owner">Its routines are the changes.</param>
/// <param name="viewOf">Null where there is none.</param>
sealed class ViewStack(Component owner, Func<int, UIView?> viewOf)
{
    readonly List<Opened> opened = [];
    UIView? current;

    /// <param name="Data">What it was handed.</param>
    /// <param name="IsKept">Whoever comes back finds it as he left it.</param>
    /// <param name="IsOwed">It was left with other words than it was opened with, or shows something else since, and is handed its own again.</param>
    sealed record Opened(int View, string? Data, bool IsKept = false, bool IsOwed = false);

    /// <summary>The first lies below all others, and nobody has to open it.</summary>
    public bool HasGround { get; set; } = true;

    public UIView Current => current = current.OrNull() ?? viewOf(0)!;

    public bool IsChanging { get; private set; }

    /// <summary>0 for the ground.</summary>
    public int Now => opened.Count > 0 ? opened[^1].View : 0;

    /// <summary>Another one is coming up.</summary>
    public Action Turned { get; set; } = () => { };

    /// <summary>Opens one above what is shown.</summary>
    /// <param name="atOnce">Without any movement, and back from it too.</param>
    public bool Push(int view, string? data, bool atOnce = false)
    {
        if (IsChanging || viewOf(view) is not { } to) return false;
        if (opened.Count > 0) opened[^1] = opened[^1] with { IsKept = atOnce };
        for (int i = 0; i < opened.Count; i++)
            if (opened[i].View == view) opened[i] = opened[i] with { IsOwed = true };
        opened.Add(new(view, data));
        Change(to, opened[^1], atOnce);
        return true;
    }

    /// <summary>What the one that is shown will be handed when it comes back.</summary>
    public void Keep(string? data)
    {
        if (!IsChanging && opened.Count > 0) opened[^1] = opened[^1] with { Data = data, IsOwed = true };
    }

    /// <summary>Back to the one below; false when there is none.</summary>
    public bool Pop()
    {
        if (IsChanging || opened.Count <= (HasGround ? 0 : 1)) return false;
        opened.RemoveAt(opened.Count - 1);
        var below = opened.Count > 0 ? opened[^1] : null;
        Change(viewOf(Now)!, below is { IsKept: false } ? below : null, atOnce: below is { IsKept: true }, isBack: below is { IsOwed: false });
        return true;
    }

    /// <summary>Opens one in place of all others.</summary>
    public bool Go(int view, string? data, bool atOnce = false)
    {
        if (IsChanging || viewOf(view) is not { } to) return false;
        var wanted = new Opened(view, data);
        opened.Clear();
        if (view != 0 || !HasGround) opened.Add(wanted);
        Change(to, wanted, atOnce);
        return true;
    }

    /// <summary>Back to the ground, as it was left.</summary>
    public bool GoDown()
    {
        if (IsChanging || Now == 0) return false;
        opened.Clear();
        Change(viewOf(0)!, null, atOnce: false);
        return true;
    }

    /// <summary>Forgets what was opened; the same goes on being shown.</summary>
    public void Clear() => opened.Clear();

    void Change(UIView to, Opened? handed, bool atOnce, bool isBack = false)
    {
        if (owner.Object.ActiveInScene) owner.Start(Changing(to, handed, atOnce, isBack));
        else for (var steps = Changing(to, handed, atOnce: true, isBack); steps.MoveNext();) { } // Out of sight nothing has to move.
    }

    IEnumerator<Wait> Changing(UIView to, Opened? handed, bool atOnce, bool isBack)
    {
        IsChanging = true;
        bool isHanded = true;
        try
        {
            if (current.OrNull() is { } from && from != to)
            {
                if (atOnce) from.Hide();
                else if (from.HideAnimation() is > 0 and var leaving) yield return Wait.Seconds(leaving);
            }
            current = to;
            Turned();
            float coming = atOnce ? to.Show() : to.ShowAnimation();
            isHanded = handed == null || Hand(to, handed.Data, isBack);
            if (coming > 0 && isHanded) yield return Wait.Seconds(coming);
        }
        finally
        {
            IsChanging = false;
        }
        if (!isHanded) GoDown();
    }

    /// <summary>One that cannot be set up must not lock all others: the player is back where he can choose again.</summary>
    static bool Hand(UIView view, string? data, bool isBack)
    {
        try
        {
            if (isBack && view.ReturnAction is { } renew) renew();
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
