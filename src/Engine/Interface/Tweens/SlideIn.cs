namespace Fablemarch.Engine;

/// <summary>
/// Lets everything below an object slide to its place, for example after the player has opened another tab. Only
/// pictures of it move: it is at its place, and can be used, at once.
/// </summary>
public sealed class SlideIn : Widget
{
    const float Seconds = 0.12f;
    const float MoveSeconds = 0.25f; // Duration for an object that moves as a whole.
    const float Distance = 20; // Units from below.
    const float FirstOpacity = 0.4f; // With 0, the first picture would be an empty page.

    Vector2 from;
    float firstOpacity, seconds = Seconds;
    double start;
    DrawList? before;
    int epoch; // See Interface.LetterEpoch.

    /// <summary>Offset of the pictures on the screen.</summary>
    internal Vector2 Offset { get; private set; }

    internal float Opacity { get; private set; } = 1;

    /// <summary>Picture of the previous contents, which fades behind the new ones; null if there is none.</summary>
    internal DrawList? Before => epoch == Interface.LetterEpoch ? before : null;

    /// <summary>
    /// Opacity of <see cref="Before"/>. It stays 1 until the new contents are half visible, so that no background
    /// shines through.
    /// </summary>
    internal float OpacityBefore => Math.Min(1, 2 * (1 - Opacity));

    /// <summary>Whether the object itself moves too, not only what is below it.</summary>
    internal bool IsWhole { get; private set; }

    /// <summary>
    /// Lets the new contents of objects fade in while they slide, and the previous ones fade out, except their text,
    /// which would lie over the new one. Call this after the contents have changed.
    /// </summary>
    public static void Play(params ReadOnlySpan<SceneObject> places)
    {
        foreach (var place in places)
        {
            var sliding = place.GetOrAdd<SlideIn>();
            sliding.KeepPrevious();
            sliding.Begin(new(0, -Distance), FirstOpacity);
        }
    }

    /// <summary>Lets objects fade in with their contents while they slide. Call this when they appear.</summary>
    public static void Appear(params ReadOnlySpan<SceneObject> shown)
    {
        foreach (var one in shown)
            one.GetOrAdd<SlideIn>().Begin(new(0, -Distance), FirstOpacity, isWhole: true);
    }

    /// <summary>Lets the contents of an object move to it from another place.</summary>
    /// <param name="from">Distance of the other place on the screen.</param>
    public static void PlayFrom(SceneObject place, Vector2 from) => place.GetOrAdd<SlideIn>().Begin(from, 1);

    /// <summary>Lets an object with its contents move to its place from another one.</summary>
    /// <param name="from">Distance of the other place on the screen.</param>
    public static void MoveFrom(SceneObject moved, Vector2 from) =>
        moved.GetOrAdd<SlideIn>().Begin(from, 1, MoveSeconds, isWhole: true);

    /// <summary>Lets objects fade in at their places, such as a text that replaces another one.</summary>
    public static void FadeIn(params ReadOnlySpan<SceneObject> changed)
    {
        foreach (var one in changed) one.GetOrAdd<SlideIn>().Begin(Vector2.Zero, 0, isWhole: true);
    }

    protected override void OnShow()
    {
        Node.SlideIn = this;
        Move();
    }

    protected override void OnHide()
    {
        Node.SlideIn = null;
        before = null;
    }

    protected override void OnFrame()
    {
        Move();
        if (Opacity >= 1 && Offset == Vector2.Zero) Enabled = false;
    }

    void Begin(Vector2 from, float firstOpacity, float seconds = Seconds, bool isWhole = false)
    {
        (this.from, this.firstOpacity) = (from, firstOpacity);
        (this.seconds, IsWhole) = (seconds, isWhole);
        start = Clock.RealNow;
        Enabled = true;
        Move();
    }

    void KeepPrevious()
    {
        var picture = Interface.CaptureSeen(Object, without: Id).WithoutText();
        (before, epoch) = (picture.Pieces > 0 ? picture : null, Interface.LetterEpoch);
    }

    void Move()
    {
        float share = Ease.Out.At((float)Math.Min(1, (Clock.RealNow - start) / seconds));
        if (before != null) Redraw();
        Offset = from * (1 - share);
        Opacity = float.Lerp(firstOpacity, 1, share);
    }
}
