namespace Fablemarch.Lobby;

/// <summary>
/// Reports when it is touched and released. A touch is ignored while <see cref="coTouch"/> of the previous touch still
/// runs.
/// </summary>
public sealed class TouchPanel : Component, IPress
{
    public Action TouchDown { get; set; } = delegate { };

    public Action TouchUp { get; set; } = delegate { };

    /// <summary>Coroutine that the touch has started. It is stopped when the touch ends.</summary>
    public Coroutine coTouch { get; set; }

    void IPress.OnPress(Pointer pointer)
    {
        if (coTouch.Ended) TouchDown();
    }

    void IPress.OnRelease(Pointer pointer)
    {
        TouchUp();
        coTouch.Stop();
        coTouch = default;
    }
}
