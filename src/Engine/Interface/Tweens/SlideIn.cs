namespace Fablemarch.Engine;

/// <summary>
/// Lets everything below an object slide in and fade in after the player has opened another tab. Only pictures of it
/// move: it is at its place, and can be used, at once.
/// </summary>
public sealed class SlideIn : Widget
{
    const float Seconds = 0.12f;
    const float Distance = 20; // Units from below.
    const float FirstOpacity = 0.4f; // With 0, the first picture would be an empty page.

    double start;

    /// <summary>Offset of the pictures on the screen.</summary>
    internal Vector2 Offset { get; private set; }

    internal float Opacity { get; private set; } = 1;

    /// <summary>Call this after the contents of these objects have changed.</summary>
    public static void Play(params ReadOnlySpan<SceneObject> places)
    {
        foreach (var place in places) place.GetOrAdd<SlideIn>().Begin();
    }

    protected override void OnShow()
    {
        Node.SlideIn = this;
        Move();
    }

    protected override void OnHide() => Node.SlideIn = null;

    protected override void OnFrame()
    {
        Move();
        if (Opacity == 1) Enabled = false;
    }

    void Begin()
    {
        start = Clock.RealNow;
        Enabled = true;
        Move();
    }

    void Move()
    {
        float share = Ease.Out.At((float)Math.Min(1, (Clock.RealNow - start) / Seconds));
        Offset = new(0, -Distance * (1 - share));
        Opacity = float.Lerp(FirstOpacity, 1, share);
    }
}
