using static Fablemarch.Game.SoundManager;

namespace Fablemarch.Lobby;

/// <summary>
/// Animation of a yarn ball that is opened. It rolls around the table and unwinds its thread, which is then pulled off
/// the screen. The thread turns gold if the ball contains something special.
/// </summary>
public sealed class BallDirecting : Component
{
    /// <summary>
    /// Seconds from the start until the thread has run out (ThreadOutAt), is tight (TightAt), and begins to glow
    /// (GlowAt).
    /// </summary>
    const float ThreadOutAt = 1.3f, TightAt = 1.75f, GlowAt = 1.9f;

    const int ThreadPieces = 60; // Number of straight pieces from which the thread is drawn.

    /// <summary>
    /// Length of the picture for one piece of the thread (Length), and the part of this length by which each piece is
    /// extended, so that no gaps show at bends (Overlap).
    /// </summary>
    const float Length = 38, Overlap = 0.3f;

    /// <summary>
    /// Number of rounds that the ball rolls on the table (Rounds), and the distance from its middle to the table
    /// (Radius).
    /// </summary>
    const float Rounds = 1.5f, Radius = 89;

    const float DarkOpacity = 0.5f; // Opacity of the dark layer behind the ball: 0 is invisible.
    const float DarkenSeconds = 0.3f; // Seconds in which the dark layer appears.

    static readonly Vector2 TableCentre = new(0, -115), TableRadius = new(186, 38);

    /// <summary>Point at which the tight thread leaves the screen.</summary>
    static readonly Vector2 away = new(70, 420);

    readonly List<Transform> thread = [];
    float time;

    /// <summary>
    /// Whether the ball contains a valuable reward, such as a hero. The animation announces it with a golden thread.
    /// </summary>
    public bool isSpecial { get; private set; }

    public required SceneObject Thread { get; set; }

    public required Image Light { get; set; }

    public required Image Dark { get; set; }

    public required Portrait Ball { get; set; }

    public void Show(bool isSuper, bool isSpecial)
    {
        (this.isSpecial, time) = (isSpecial, 0);
        Ball.Figure = isSuper ? "goldenyarn" : "yarnball";
        Object.Active = true;
        SoundManager.instance.PlayUISound(isSuper ? UISound.ball_open_super : UISound.ball_open_normal);
        while (Thread.Children.Count < ThreadPieces) Thread.Children[0].Copy(Thread);
        thread.Clear();
        foreach (var piece in Thread.Children) thread.Add(piece.Transform);
        SetStrand(isSuper ? "prop/strand_violet" : "prop/strand_red");
        Lay();
    }

    public void Hide() => Object.Active = false;

    protected override void OnFrame()
    {
        bool isDark = time < GlowAt;
        time += Clock.Delta;
        if (isSpecial && isDark && time >= GlowAt) SetStrand("prop/strand_gold");
        Lay();
    }

    void SetStrand(string strand)
    {
        foreach (var piece in Thread.Children) piece.Get<Image>()!.Sprite = Resources.Load<Sprite>(strand);
    }

    /// <summary>Positions the ball and the pieces of its thread for the current time.</summary>
    void Lay()
    {
        float run = Math.Clamp(time / ThreadOutAt, 0, 1),
            pull = Math.Clamp((time - ThreadOutAt) / (TightAt - ThreadOutAt), 0, 1), since = time - TightAt;
        float tremble = since > 0 ? 16 * MathF.Exp(-4 * since) * MathF.Sin(since * 60) : 0;
        for (int i = 0; i < ThreadPieces; i++)
        {
            float share = (i + 0.5f) / ThreadPieces;
            var (here, next) = (At(share), At(share + 0.01f));
            Thread.Children[i].Active = share <= run;
            thread[i].LocalPosition = new(here, 0);
            thread[i].LocalScale = new(Vector2.Distance(here, next) * 100 / ThreadPieces / Length + Overlap, 1, 1);
            thread[i].LocalEuler = new(0, 0, MathF.Atan2(next.Y - here.Y, next.X - here.X) * 180 / MathF.PI);
        }
        float left = MathF.Sqrt(1 - 0.98f * run), glow = isSpecial ? Math.Clamp((time - GlowAt) / 0.8f, 0, 1) : 0;
        Ball.Object.Active = pull < 1;
        Ball.Transform.LocalPosition = new(At(run) + new Vector2(0, Radius * left), 0);
        Ball.Transform.LocalScale = new(left, left, 1);
        Ball.Transform.LocalEuler = new(0, 0, -900 * run * run);
        Dark.Color = Interface.Get(Loop).Palette["night"].Fade(DarkOpacity * MathF.Min(1, time / DarkenSeconds));
        Light.Color = Color.White.Fade(glow * (0.85f + 0.15f * MathF.Sin(time * 22)));

        Vector2 At(float share)
        {
            var (sin, cos) = MathF.SinCos(share * Rounds * 2 * MathF.PI);
            var lying = TableCentre + TableRadius * MathF.Sqrt(share) * new Vector2(sin, -cos);
            return Vector2.Lerp(lying,
                Vector2.Lerp(TableCentre, away, share) + new Vector2(tremble * MathF.Sin(share * MathF.PI), 0),
                pull * pull);
        }
    }
}
