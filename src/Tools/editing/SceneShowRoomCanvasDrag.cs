namespace Fablemarch.Tools;

/// <summary>Moves the view with the pointer. The point of the ground that was grabbed stays under it.</summary>
public sealed class SceneShowRoomCanvasDrag : Widget, IMiddleDrag, IDrag
{
    Vector3? orgTouch;

    /// <summary>Whether all mouse buttons move the view, not only the middle one.</summary>
    public bool AnyButton { get; set; }

    public bool IsFixed { get; set; }

    bool IDrag.Wants(Vector2 way) => AnyButton;

    void IDrag.OnDragStart(Pointer pointer) => orgTouch = GroundRaycast.Under(Interface, pointer.From);

    void IDrag.OnDrag(Pointer pointer) => Haul(pointer);

    void IMiddleDrag.OnGrab(Pointer pointer) => orgTouch = GroundRaycast.Under(Interface, pointer.At);

    void IMiddleDrag.OnHaul(Pointer pointer) => Haul(pointer);

    void Haul(Pointer pointer)
    {
        if (!IsFixed && orgTouch is { } from && GroundRaycast.Under(Interface, pointer.At) is { } now) Loop.View.Main!.Transform.Position -= now - from;
    }
}
