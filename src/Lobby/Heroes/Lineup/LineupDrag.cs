namespace Fablemarch.Lobby;

/// <summary>
/// Distinguishes a touch on the formation board from dragging a hero, which begins when the finger is held or moves.
/// </summary>
public sealed class LineupDrag : Widget, IPress, IDrag
{
    const double HoldTime = 0.2; // Seconds after which a touch that is held picks the hero up.

    SceneObject? target;
    double pressedAt;
    bool isDrag;

    /// <summary>Called with the object under the finger.</summary>
    public Action<SceneObject?> OnClickAction { get; set; } = _ => { };

    public Action<SceneObject?> OnDragStartAction { get; set; } = _ => { };

    /// <summary>Called with the position of the finger when it moves.</summary>
    public Action<Vector2> OnDragAction { get; set; } = _ => { };

    public Action OnDragEndAction { get; set; } = () => { };

    protected override void OnFrame()
    {
        if (target != null && Clock.RealNow - pressedAt > HoldTime) PickUp();
    }

    protected override void OnHide() => (target, isDrag) = (null, false);

    void IPress.OnPress(Pointer pointer)
    {
        target = pointer.Under;
        pressedAt = Clock.RealNow;
        isDrag = false;
    }

    void IPress.OnRelease(Pointer pointer)
    {
        if (!pointer.Held) Release(pointer); // Otherwise the finger has only begun to move.
    }

    void IDrag.OnDragStart(Pointer pointer)
    {
        if (!isDrag && target == null) target = Interface.At(pointer.From); // A quick second press calls no OnPress.
        PickUp();
    }

    void IDrag.OnDrag(Pointer pointer)
    {
        if (isDrag) OnDragAction(pointer.At);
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
        if (isDrag) OnDragEndAction();
        else OnClickAction(pointer.Under);
        isDrag = false;
    }
}
