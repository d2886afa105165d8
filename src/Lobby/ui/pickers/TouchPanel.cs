namespace Fablemarch.Lobby;

/// <summary>Tells when it is touched and let go. While what a touch has begun still runs, another begins nothing.</summary>
public sealed class TouchPanel : Component, IPress
{
    public Action TouchDown { get; set; } = delegate { };

    public Action TouchUp { get; set; } = delegate { };

    /// <summary>What the touch has begun; it ends with it.</summary>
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
