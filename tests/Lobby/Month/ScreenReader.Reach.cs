namespace Fablemarch.Lobby.Tests;

// Finds controls that a player sees but can't touch.
sealed partial class ScreenReader
{
    /// <summary>The smallest width and height of a control.</summary>
    const float Smallest = 20;

    /// <summary>
    /// Distance between the edge of a control and the points that are tried near it. Panels may overlap a control by
    /// less.
    /// </summary>
    const float Edge = 16;

    /// <summary>Height of the lobby's top bar, which has a back button but isn't a panel.</summary>
    const float Bar = 66;

    /// <summary>
    /// Usable controls that don't get a tap on their centre or near one of their edges, wherever the lists are
    /// scrolled. Controls behind an open panel don't count.
    /// </summary>
    public IEnumerable<string> FindUnreachable()
    {
        Dictionary<SceneObject, string?> found = [];
        Try(found);
        var lists = new List<ScrollArea>();
        Collect(lists);
        foreach (var list in lists)
        {
            if (list.Reach == Vector2.Zero || Ui.LaidOutAt(list.Rect.ScreenBox().Center)?.IsBelow(list.Object) != true)
                continue;
            var before = list.Offset;
            var way = new Vector2(list.Across ? list.Reach.X : 0, list.Down ? list.Reach.Y : 0);
            int steps =
                Math.Max(1, (int)MathF.Ceiling(2 * MathF.Max(way.X / list.Rect.Size.X, way.Y / list.Rect.Size.Y)));
            for (int i = 0; i <= steps; i++)
            {
                list.Offset = way * i / steps;
                Try(found);
            }
            list.Offset = before;
        }
        return found.Where(static one => one.Value != null)
            .Select(static one => $"{Control.PathOf(one.Key)}: {one.Value}");
    }

    /// <summary>Adds what is wrong with each control, or null if a player can touch it.</summary>
    void Try(Dictionary<SceneObject, string?> found)
    {
        Ui.LayOutNow();
        Collect(touches);
        foreach (var touch in touches)
        {
            if (touch is not ITap or TouchArea or Button { Usable: false } || !touch.Enabled
                || touch.Object.Get<Rect>() is not { } rect)
            {
                continue;
            }
            if (found.TryGetValue(touch.Object, out string? known) && known == null) continue;
            if (IsOpen(touch.Object, rect.ScreenBox()))
                found[touch.Object] = WhyUnreachable(touch.Object, rect) is not "" and var why ? why : known;
        }
    }

    /// <summary>Whether a player sees the whole control now, and it isn't the background of a panel.</summary>
    bool IsOpen(SceneObject control, Box box)
    {
        var open = new Box(0, 0, Ui.Size.X, Ui.Size.Y);
        if (box.Width * box.Height > Ui.Size.X * Ui.Size.Y / 2) return false;
        for (var at = control; at != null; at = at.Parent)
        {
            if (at != control && at.Get<Mask>() != null) open = open.Cut(at.Get<Rect>()!.ScreenBox());
            if (at.Get<Fablemarch.Engine.Group>() is { Touchable: false, Alpha: < 1 }) return false;
            // A panel lies over the list.
            if (at.Get<ScrollArea>() is { } list && Ui.LaidOutAt(list.Rect.ScreenBox().Center)?.IsBelow(at) != true)
                return false;
        }
        var seen = box.Cut(open);
        return !seen.Empty && seen.Width >= box.Width - Edge && seen.Height >= box.Height - Edge;
    }

    /// <summary>Returns null if a touch reaches the control, and an empty string if an open panel covers it.</summary>
    string? WhyUnreachable(SceneObject control, Rect rect)
    {
        var (box, half) = (rect.ScreenBox(), rect.Size / 2);
        if (box.Width < Smallest || box.Height < Smallest) return $"is only {box.Width:0} × {box.Height:0}";
        var inner = half - Vector2.Min(new(Edge), half / 2);
        foreach (var (place, way) in (ReadOnlySpan<(string, Vector2)>)[
            ("centre", default), ("left edge", new(-inner.X, 0)), ("right edge", new(inner.X, 0)),
            ("lower edge", new(0, -inner.Y)), ("upper edge", new(0, inner.Y))])
        {
            var point = Vector3.Transform(new(rect.LocalBox().Center + way, 0), rect.Transform.ToWorld);
            var under = Ui.LaidOutAt(new(point.X, point.Y));
            if (under == null) return $"nothing gets a touch at its {place}";
            if (Listener(under)?.IsBelow(control) == true) continue;
            return IsBehindPanel(control, box, under) ? "" : $"'{Control.PathOf(under)}' gets a touch at its {place}";
        }
        return null;
    }

    static SceneObject? Listener(SceneObject? at)
    {
        for (; at != null; at = at.Parent)
            if (at.GetEnabled<ITap>().Length > 0) return at;
        return null;
    }

    /// <summary>
    /// Whether the object over a control belongs to a panel that the player can close or that covers the screen, or
    /// whether the control is wholly hidden behind a panel.
    /// </summary>
    static bool IsBehindPanel(SceneObject control, Box box, SceneObject cover)
    {
        if (control.IsBelow(cover)) return false;
        while (cover.Parent != null && !control.IsBelow(cover.Parent)) cover = cover.Parent;
        while (control.Parent != null && control.Parent != cover.Parent) control = control.Parent;
        List<Visual> all = [];
        List<Button> buttons = [];
        cover.CollectBelow(all);
        cover.CollectBelow(buttons);
        return cover.GetBelow<Popup>() != null
            || (cover.Get<Rect>() is { Size.Y: > Bar } && buttons.Exists(static button => button.Back))
            || all.Exists(static one =>
                one.Touchable
                && one.Rect.ScreenBox() is { Width: >= Interface.LeastWidth, Height: >= Interface.Height })
            || IsHidden(control, box);
    }

    /// <summary>Whether a panel that is drawn after an object, beside it in the hierarchy, covers a box.</summary>
    static bool IsHidden(SceneObject behind, Box box)
    {
        if (behind.Parent == null) return false;
        for (int i = behind.SiblingIndex + 1; i < behind.Parent.Children.Count; i++)
        {
            var next = behind.Parent.Children[i];
            if (next.Active && next.Get<Image>().OrNull() is { Sprite: { } look } panel
                && look.Name.StartsWith("panel/", StringComparison.Ordinal)
                && panel.Rect.ScreenBox().Cut(box) == box)
            {
                return true;
            }
        }
        return false;
    }
}
