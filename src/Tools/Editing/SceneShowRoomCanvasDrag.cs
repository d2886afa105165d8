namespace Fablemarch.Tools;

/// <summary>
/// Moves the camera when the pointer is dragged. The point of the ground that was grabbed stays under the pointer.
/// </summary>
public sealed class SceneShowRoomCanvasDrag : Widget, IMiddleDrag, IDrag
{
    Vector3? orgTouch;

    /// <summary>Whether dragging with any mouse button moves the camera, not only with the middle one.</summary>
    public bool AnyButton { get; set; }

    public bool IsFixed { get; set; }

    bool IDrag.Wants(Vector2 way) => AnyButton;

    void IDrag.OnDragStart(Pointer pointer) => orgTouch = GroundRaycast.Under(Interface, pointer.From);

    void IDrag.OnDrag(Pointer pointer) => MoveCamera(pointer);

    void IMiddleDrag.OnMiddlePress(Pointer pointer) => orgTouch = GroundRaycast.Under(Interface, pointer.At);

    void IMiddleDrag.OnMiddleDrag(Pointer pointer) => MoveCamera(pointer);

    void MoveCamera(Pointer pointer)
    {
        if (!IsFixed && orgTouch is { } from && GroundRaycast.Under(Interface, pointer.At) is { } now)
            Loop.View.Main!.Transform.Position -= now - from;
    }
}
