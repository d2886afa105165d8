namespace Fablemarch.Lobby;

/// <summary>Tells a touch on the board from a hero who is picked up: by a held finger, or by one that moves on at once.</summary>
public sealed class LineupDrag : Widget, IPress, IDrag
{
    const double HoldTime = 0.2;

    SceneObject? target;
    double pressedAt;
    bool isDrag;

    /// <summary>With what lies under the finger.</summary>
    public Action<SceneObject?> OnClickAction { get; set; } = _ => { };

    public Action<SceneObject?> OnDragStartAction { get; set; } = _ => { };

    /// <summary>With how far the finger has come.</summary>
    public Action<Vector2, SceneObject?> OnDragAction { get; set; } = (_, _) => { };

    public Action<SceneObject?> OnDragEndAction { get; set; } = _ => { };

    protected override void OnFrame()
    {
        if (target != null && Clock.RealNow - pressedAt > HoldTime) PickUp();
    }

    protected override void OnHide() => (target, isDrag) = (null, false);

    void IPress.OnPress(Pointer pointer) => (target, pressedAt, isDrag) = (pointer.Under, Clock.RealNow, false);

    void IPress.OnRelease(Pointer pointer)
    {
        if (!pointer.Held) Release(pointer); // Else the finger only begins to move.
    }

    void IDrag.OnDragStart(Pointer pointer) => PickUp();

    void IDrag.OnDrag(Pointer pointer)
    {
        if (isDrag) OnDragAction(pointer.At - pointer.From, pointer.Under);
    }

    void IDrag.OnDragEnd(Pointer pointer) => Release(pointer);

    void PickUp()
    {
        if (isDrag) return;
        isDrag = true;
        var from = target;
        target = null;
        OnDragStartAction(from);
    }

    void Release(Pointer pointer)
    {
        target = null;
        if (isDrag) OnDragEndAction(pointer.Under);
        else OnClickAction(pointer.Under);
        isDrag = false;
    }
}
