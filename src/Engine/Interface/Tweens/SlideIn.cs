namespace Fablemarch.Engine;

/// <summary>
/// Lets everything below an object slide to its place, for example after the player has opened another tab. Only
/// pictures of it move: it is at its place, and can be used, at once.
/// </summary>
public sealed class SlideIn : Widget
{
    const float Seconds = 0.12f;
    const float Distance = 20; // Units from below.
    const float FirstOpacity = 0.4f; // With 0, the first picture would be an empty page.

    Vector2 from;
    float firstOpacity;
    double start;

    /// <summary>Offset of the pictures on the screen.</summary>
    internal Vector2 Offset { get; private set; }

    internal float Opacity { get; private set; } = 1;

    /// <summary>
    /// Lets the new contents of objects fade in while they slide. Call this after the contents have changed.
    /// </summary>
    public static void Play(params ReadOnlySpan<SceneObject> places)
    {
        foreach (var place in places) place.GetOrAdd<SlideIn>().Begin(new(0, -Distance), FirstOpacity);
    }

    /// <summary>Lets the contents of an object move to it from another place.</summary>
    /// <param name="from">Distance of the other place on the screen.</param>
    public static void PlayFrom(SceneObject place, Vector2 from) => place.GetOrAdd<SlideIn>().Begin(from, 1);

    protected override void OnShow()
    {
        Node.SlideIn = this;
        Move();
    }

    protected override void OnHide() => Node.SlideIn = null;

    protected override void OnFrame()
    {
        Move();
        if (Offset == Vector2.Zero) Enabled = false;
    }

    void Begin(Vector2 from, float firstOpacity)
    {
        (this.from, this.firstOpacity) = (from, firstOpacity);
        start = Clock.RealNow;
        Enabled = true;
        Move();
    }

    void Move()
    {
        float share = Ease.Out.At((float)Math.Min(1, (Clock.RealNow - start) / Seconds));
        Offset = from * (1 - share);
        Opacity = float.Lerp(firstOpacity, 1, share);
    }
}
