namespace Fablemarch.Engine;

/// <summary>
/// Lets a panel grow out of the control that the player has touched, whenever it appears, and fade when it disappears.
/// Only pictures of it move: the panel itself is at its place, and can be used, as long as it is active. Parts that
/// cover the whole screen, such as a dark background, fade in.
/// </summary>
public sealed class Opening : Widget
{
    const float GrowSeconds = 0.2f, FadeSeconds = 0.15f;
    const float FirstSize = 0.5f; // Size of the panel in its first picture, relative to the normal one.

    /// <summary>Seconds after a touch in which a panel counts as opened by it.</summary>
    const double TouchSeconds = 1;

    Vector2 origin;
    double start;

    /// <summary>Change of the panel's picture on the screen.</summary>
    internal Matrix3x2 View { get; private set; } = Matrix3x2.Identity;

    /// <summary>Opacity of the parts that cover the whole screen.</summary>
    internal float BackgroundOpacity { get; private set; } = 1;

    protected override void OnShow()
    {
        Node.Opening = this;
        var pointer = Interface.Pointer;
        bool isTouched = Clock.RealNow - pointer.PressedAt < TouchSeconds;
        origin = isTouched ? pointer.From : Rect.ScreenBox().Center;
        start = Clock.RealNow;
        Move();
    }

    protected override void OnHide()
    {
        Node.Opening = null;
        if (Object.Parent.OrNull() is { ActiveInScene: true }) Afterimage.Fade(Object);
    }

    protected override void OnFrame() => Move();

    void Move()
    {
        float passed = (float)(Clock.RealNow - start);
        float size = float.Lerp(FirstSize, 1, Ease.Out.At(Math.Min(1, passed / GrowSeconds)));
        View = size == 1 ? Matrix3x2.Identity : Matrix3x2.CreateScale(size, origin);
        BackgroundOpacity = Math.Min(1, passed / FadeSeconds);
    }
}
