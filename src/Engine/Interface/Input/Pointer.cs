namespace Fablemarch.Engine;

/// <summary>The mouse or the first finger. Its events go to the object under it, or to the nearest object above that which has a listener.</summary>
public sealed class Pointer
{
    const float DragFrom = 10;
    const double HoldAfter = 0.5, HoldAgain = 0.1;

    readonly Interface ui;
    IPress? press;
    ITap? tap;
    IDrag? drag;
    IRepeatPress? hold;
    IHover? hover;
    IMiddleDrag? haul;
    bool dragging;
    double nextHold;
    int pressedIn = -1;

    internal Pointer(Interface ui) => this.ui = ui;

    /// <summary>Position in units of the interface, from the lower left.</summary>
    public Vector2 At { get; private set; }

    /// <summary>Change of the position in the most recent movement.</summary>
    public Vector2 Moved { get; private set; }

    /// <summary>Position at which the pointer most recently went down.</summary>
    public Vector2 From { get; private set; }

    public bool Held { get; private set; }

    /// <summary>Whether the pointer went down in this frame.</summary>
    public bool Pressed => pressedIn == ui.Clock.Frame;

    /// <summary>The topmost object under the pointer.</summary>
    public SceneObject? Under => ui.At(At);

    /// <summary>Whether the pointer is over an object or over one of its children.</summary>
    public bool IsOn(SceneObject place) => Under.OrNull()?.IsBelow(place) == true;

    public void Down(Vector2 at)
    {
        Move(at);
        (Held, From, dragging) = (true, at, false);
        pressedIn = ui.Clock.Frame + 1; // The game first sees it in the frame to come.
        var under = Under;
        ui.LeaveFocus(under);
        press = Listener<IPress>(under);
        tap = Listener<ITap>(under);
        hold = Listener<IRepeatPress>(under);
        nextHold = ui.Clock.RealNow + HoldAfter;
        Tell(press, this, static (one, pointer) => one.OnPress(pointer));
        Tell(hold, this, static (one, pointer) => one.OnHold(pointer));
    }

    public void Move(Vector2 at)
    {
        (Moved, At) = (at - At, at);
        if (haul != null) Tell(haul, this, static (one, pointer) => one.OnMiddleDrag(pointer));
        if (!Held) Hover(Listener<IHover>(Under));
        else if (dragging) Tell(drag, this, static (one, pointer) => one.OnDrag(pointer));
        else if (Vector2.Distance(at, From) >= DragFrom) BeginDrag();
    }

    public void Up(Vector2 at)
    {
        if (!Held) return;
        if (at != At) Move(at);
        Held = false;
        if (dragging) Tell(drag, this, static (one, pointer) => one.OnDragEnd(pointer));
        var tapped = !dragging && tap.OrNull() != null && ReferenceEquals(Listener<ITap>(Under), tap) ? tap : null;
        LetGo();
        Tell(tapped, this, static (one, pointer) => one.OnTap(pointer));
        drag = null;
        dragging = false;
    }

    /// <summary>
    /// Begins a drag with the middle mouse button, by which the player moves the view. The window calls this when the button goes
    /// down.
    /// </summary>
    public void Grab(Vector2 at)
    {
        Move(at);
        haul = Listener<IMiddleDrag>(Under);
        Tell(haul, this, static (one, pointer) => one.OnMiddlePress(pointer));
    }

    /// <summary>Ends the drag with the middle mouse button. The window calls this when the button goes up.</summary>
    public void Drop() => haul = null;

    /// <summary>Sends a movement of the mouse wheel to the object under the pointer. Positive numbers are up.</summary>
    public void Wheel(float notches) => Tell(Listener<IWheel>(Under), notches, static (one, by) => one.OnWheel(by));

    internal void Frame()
    {
        if (!Held || dragging || hold.OrNull() == null || ui.Clock.RealNow < nextHold) return;
        nextHold += HoldAgain;
        Tell(hold, this, static (one, pointer) => one.OnHold(pointer));
    }

    void BeginDrag()
    {
        var way = At - From;
        for (var above = Listener<IDrag>(ui.At(From)); above != null; above = Listener<IDrag>(((Component)above).Object.Parent))
        {
            if (!above.Wants(way)) continue;
            drag = above;
            dragging = true;
            LetGo(); // A drag is no tap.
            Moved = way;
            Tell(drag, this, static (one, pointer) => one.OnDragStart(pointer));
            Tell(drag, this, static (one, pointer) => one.OnDrag(pointer));
            return;
        }
    }

    void LetGo()
    {
        var released = press;
        (press, tap, hold) = (null, null, null);
        Tell(released, this, static (one, pointer) => one.OnRelease(pointer));
    }

    void Hover(IHover? now)
    {
        if (ReferenceEquals(hover, now)) return;
        var before = hover;
        hover = now;
        Tell(before, this, static (one, pointer) => one.OnLeave(pointer));
        Tell(now, this, static (one, pointer) => one.OnEnter(pointer));
    }

    /// <summary>Finds the nearest enabled listener of a type, from an object upwards.</summary>
    static T? Listener<T>(SceneObject? from) where T : class
    {
        for (var at = from.OrNull(); at != null; at = at.Parent.OrNull())
            if (at.Get<T>() is { } found && found is not Component { Enabled: false }) return found;
        return null;
    }

    /// <summary>Calls a listener. If it throws, the exception is logged with the listener's object, and the pointer keeps working.</summary>
    void Tell<T, TWith>(T? listener, TWith with, Action<T, TWith> call) where T : class
    {
        if (listener.OrNull() is not { } one) return;
        try
        {
            call(one, with);
        }
        catch (Exception fault)
        {
            ui.Loop.Log.Fault(fault, one as Component);
        }
    }
}
