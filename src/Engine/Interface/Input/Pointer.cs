namespace Fablemarch.Engine;

/// <summary>
/// The mouse or the first finger. Its events go to the object under it, or to the nearest object above that which has
/// an enabled listener. If that object has several, all of them hear of it. A click on a control that the player can't
/// have read yet is ignored, see <see cref="QuickClicks"/>.
/// </summary>
public sealed class Pointer
{
    const float DragDistance = 10; // Interface units by which a pressed pointer must move until it drags.
    const double HoldDelay = 0.5; // Real seconds from a press until it is repeated for the first time.
    const double HoldInterval = 0.1; // Real seconds between two repetitions of a press.

    readonly Interface ui;
    readonly QuickClicks quickClicks;
    IPress[] press = [];
    ITap[] tap = [];
    Button? early; // Pressed button whose tap the game can't take yet.
    IDrag? drag;
    IRepeatPress[] hold = [];
    IHover[] hover = [];
    SceneObject? hovered;
    IMiddleDrag[] haul = [];
    bool dragging;
    double nextHold;
    int pressedIn = -1;

    internal Pointer(Interface ui) => (this.ui, quickClicks) = (ui, new(ui));

    /// <summary>Position in units of the interface, from the lower left.</summary>
    public Vector2 At { get; private set; }

    /// <summary>Change of the position in the most recent movement.</summary>
    public Vector2 Moved { get; private set; }

    /// <summary>Position at which the pointer most recently went down.</summary>
    public Vector2 From { get; private set; }

    public bool Held { get; private set; }

    /// <summary>
    /// Whether the press is being repeated because the pointer is held, see <see cref="IRepeatPress"/>.
    /// </summary>
    public bool IsRepeating { get; private set; }

    /// <summary>Real time at which the pointer most recently went down.</summary>
    internal double PressedAt { get; private set; } = double.NegativeInfinity;

    /// <summary>Whether the pointer went down in this frame.</summary>
    public bool Pressed => pressedIn == ui.Clock.Frame;

    /// <summary>
    /// Whether the last press was ignored because the player can't have read yet what is under it, see
    /// <see cref="QuickClicks"/>.
    /// </summary>
    public bool IsIgnored { get; private set; }

    /// <summary>The topmost object under the pointer.</summary>
    public SceneObject? Under => ui.At(At);

    /// <summary>Whether the pointer is over an object or over one of its children.</summary>
    public bool IsOn(SceneObject place) => Under.OrNull()?.IsBelow(place) == true;

    public void Down(Vector2 at)
    {
        Move(at);
        Held = true;
        (From, PressedAt) = (at, ui.Clock.RealNow);
        dragging = false;
        IsRepeating = false;
        pressedIn = ui.Clock.Frame + 1; // The game first sees it in the frame to come.
        var under = Under;
        var control = ControlOf(under);
        IsIgnored = !quickClicks.Counts(control, at);
        if (!IsIgnored) ui.LeaveFocus(under); // A double click on the button that opened a text field leaves it ready.
        (press, tap, hold) = !IsIgnored && (control == null || !ui.IsBlocked(control))
            ? (Listeners<IPress>(under), Listeners<ITap>(under), Listeners<IRepeatPress>(under))
            : ([], [], []); // It can still begin a drag.
        early = !IsIgnored && tap.Length == 0 ? control.OrNull()?.Get<Button>() : null;
        nextHold = ui.Clock.RealNow + HoldDelay;
        Notify(press, this, static (one, pointer) => one.OnPress(pointer));
        Notify(hold, this, static (one, pointer) => one.OnHold(pointer));
    }

    public void Move(Vector2 at)
    {
        (Moved, At) = (at - At, at);
        quickClicks.MoveTo(at);
        Notify(haul, this, static (one, pointer) => one.OnMiddleDrag(pointer));
        if (!Held) Hover(Nearest<IHover>(Under));
        else if (dragging) Notify(drag, this, static (one, pointer) => one.OnDrag(pointer));
        else if (Vector2.Distance(at, From) >= DragDistance) BeginDrag();
    }

    public void Up(Vector2 at)
    {
        if (!Held) return;
        if (at != At) Move(at);
        Held = false;
        if (dragging) Notify(drag, this, static (one, pointer) => one.OnDragEnd(pointer));
        var tapped = dragging || tap.Length == 0 || ui.IsBlocked(ControlOf(Under))
            ? []
            : Array.FindAll(Listeners<ITap>(Under), tap.Contains);
        bool isEarly = !dragging && early.OrNull() is { StepsBack: true, Usable: true } back
            && ControlOf(Under) == back.Object;
        LetGo();
        if (isEarly) ui.KeepBack();
        else if (tapped.Length > 0 && !Array.Exists(tapped, static one => one is Button { StepsBack: true }))
            ui.BackKey.Forget();
        Notify(tapped, this, static (one, pointer) => one.OnTap(pointer));
        drag = null;
        early = null;
        dragging = false;
    }

    /// <summary>
    /// Begins a drag with the middle mouse button, by which the player moves the view. The window calls this when the
    /// button goes down.
    /// </summary>
    public void Grab(Vector2 at)
    {
        Move(at);
        haul = Listeners<IMiddleDrag>(Under);
        Notify(haul, this, static (one, pointer) => one.OnMiddlePress(pointer));
    }

    /// <summary>Ends the drag with the middle mouse button. The window calls this when the button goes up.</summary>
    public void Drop() => haul = [];

    /// <summary>
    /// Sends a movement of the mouse wheel to the nearest listener that wants it. Positive numbers are up.
    /// </summary>
    public void Wheel(float notches) =>
        Notify(Wanting<IWheel>(Under, static one => one.WantsWheel), notches, static (one, by) => one.OnWheel(by));

    /// <summary>
    /// Listeners on the nearest object, from the given one upwards, that has enabled listeners of this type.
    /// </summary>
    internal static T[] Listeners<T>(SceneObject? from) where T : class => Nearest<T>(from)?.GetEnabled<T>() ?? [];

    /// <summary>
    /// The nearest object, from the given one upwards, that has an enabled listener of this type; null if there is
    /// none.
    /// </summary>
    internal static SceneObject? Nearest<T>(SceneObject? from) where T : class
    {
        for (var at = from.OrNull(); at != null; at = at.Parent.OrNull())
            if (at.Get<T>() is Component first && (first.Enabled || at.GetEnabled<T>().Length > 0)) return at;
        return null;
    }

    /// <summary>The object that would hear a tap on the given one; null if there is none.</summary>
    internal static SceneObject? ControlOf(SceneObject? under) => Nearest<ITap>(under) ?? Nearest<IPress>(under);

    /// <summary>
    /// Lets the next click count, whatever it hits: the player has seen it before. Simulated players name what they
    /// click.
    /// </summary>
    public void Look()
    {
        quickClicks.Forget();
        ui.BackKey.Forget();
    }

    internal void Frame()
    {
        quickClicks.Watch();
        if (!Held || dragging || hold.Length == 0 || ui.Clock.RealNow < nextHold) return;
        nextHold += HoldInterval;
        IsRepeating = true;
        Notify(hold, this, static (one, pointer) => one.OnHold(pointer));
    }

    void BeginDrag()
    {
        var way = At - From;
        drag = Wanting<IDrag>(ui.At(From), one => one.Wants(way));
        if (drag is Component dragged and not (ScrollArea or ScrollBar) && ui.IsBlocked(dragged.Object)) drag = null;
        if (drag == null) return;
        dragging = true;
        LetGo(); // A drag is no tap.
        quickClicks.Forget();
        Moved = way;
        Notify(drag, this, static (one, pointer) => one.OnDragStart(pointer));
        Notify(drag, this, static (one, pointer) => one.OnDrag(pointer));
    }

    void LetGo()
    {
        var released = press;
        press = [];
        tap = [];
        hold = [];
        Notify(released, this, static (one, pointer) => one.OnRelease(pointer));
    }

    void Hover(SceneObject? now)
    {
        if (ReferenceEquals(hovered, now)) return;
        var before = hover;
        (hovered, hover) = (now, Listeners<IHover>(now));
        Notify(before, this, static (one, pointer) => one.OnLeave(pointer));
        Notify(hover, this, static (one, pointer) => one.OnEnter(pointer));
    }

    /// <summary>The nearest enabled listener, from an object upwards, that wants an event; null if none does.</summary>
    static T? Wanting<T>(SceneObject? from, Func<T, bool> wants) where T : class
    {
        for (var at = Nearest<T>(from); at != null; at = Nearest<T>(at.Parent))
            if (Array.Find(Listeners<T>(at), one => wants(one)) is { } found) return found;
        return null;
    }

    void Notify<T, TWith>(T[] listeners, TWith with, Action<T, TWith> call) where T : class
    {
        foreach (var listener in listeners) Notify(listener, with, call);
    }

    /// <summary>
    /// Calls a listener. If it throws, the exception is logged with the listener's object, and the pointer keeps
    /// working.
    /// </summary>
    void Notify<T, TWith>(T? listener, TWith with, Action<T, TWith> call) where T : class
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
