using static Fablemarch.Game.SoundManager;

namespace Fablemarch.Lobby;

/// <summary>
/// The ball has rolled off the table, and its thread runs out of the picture, until it jerks tight and pulls in whatever hangs on it.
/// When that is something great, it begins to glow before anybody knows why.
/// </summary>
public sealed class BallDirecting : Component
{
    /// <summary>In seconds: the thread has run out, it is tight, and it begins to glow.</summary>
    const float Out = 0.9f, Tight = 1.35f, Glow = 1.5f;

    const int Pieces = 34;

    /// <summary>Of a piece as it is drawn, in units; and how much further it reaches, so that no bend shows a gap.</summary>
    const float Length = 38, Overlap = 0.3f;

    /// <summary>From below the table, where the ball is, to where the thread leaves the picture.</summary>
    static readonly Vector2 from = new(-40, -400), to = new(70, 420);

    readonly List<Transform> thread = [];
    float time;

    /// <summary>Something in the ball is worth holding one's breath for.</summary>
    public bool isSpecial { get; private set; }

    public required SceneObject Thread { get; set; }

    public required Image Light { get; set; }

    public void Show(bool isSuper, bool isSpecial)
    {
        (this.isSpecial, time) = (isSpecial, 0);
        Object.Active = true;
        SoundManager.instance.PlayUISound(isSuper ? UISound.ball_open_super : UISound.ball_open_normal);
        while (Thread.Children.Count < Pieces) Thread.Children[0].Copy(Thread);
        thread.Clear();
        foreach (var piece in Thread.Children) thread.Add(piece.Transform);
        Dye(isSuper ? "prop/strand_violet" : "prop/strand_red");
        Lay();
    }

    public void Hide() => Object.Active = false;

    protected override void OnFrame()
    {
        bool isDark = time < Glow;
        time += Clock.Delta;
        if (isSpecial && isDark && time >= Glow) Dye("prop/strand_gold");
        Lay();
    }

    void Dye(string strand)
    {
        foreach (var piece in Thread.Children) piece.Get<Image>()!.Sprite = Resources.Load<Sprite>(strand);
    }

    /// <summary>Loose, it lies in wide bends; tight, it still trembles.</summary>
    void Lay()
    {
        float run = Math.Clamp(time / Out, 0, 1), slack = 1 - Math.Clamp((time - Out) / (Tight - Out), 0, 1), since = time - Tight;
        float tremble = since > 0 ? 16 * MathF.Exp(-4 * since) * MathF.Sin(since * 60) : 0;
        for (int i = 0; i < Pieces; i++)
        {
            float share = (i + 0.5f) / Pieces;
            var (here, next) = (At(share), At(share + 0.01f));
            Thread.Children[i].Active = share <= run;
            thread[i].LocalPosition = new(here, 0);
            thread[i].LocalScale = new(Vector2.Distance(here, next) * 100 / Pieces / Length + Overlap, 1, 1);
            thread[i].LocalEuler = new(0, 0, MathF.Atan2(next.Y - here.Y, next.X - here.X) * 180 / MathF.PI);
        }
        float glow = isSpecial ? Math.Clamp((time - Glow) / 0.8f, 0, 1) : 0;
        Light.Color = Color.White.Fade(glow * (0.85f + 0.15f * MathF.Sin(time * 22)));

        Vector2 At(float share)
        {
            float bend = slack * slack * 190 * MathF.Sin(share * 9 - time * 5) + tremble * MathF.Sin(share * MathF.PI);
            return Vector2.Lerp(from, to, share) + new Vector2(bend, 0);
        }
    }
}
