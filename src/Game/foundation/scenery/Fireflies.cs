using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Game;

/// <summary>Small lights that wander about a place and go on and off, each in its own time. Far from any fight: they have no outline.</summary>
public sealed class Fireflies : Effect
{
    const float Round = 16; // After so many seconds all are where they were.

    public Fireflies() => Length = 0;

    public Color Color { get; set; } = new(255, 232, 160);

    public int Count { get; set; } = 20;

    public float Size { get; set; } = 0.05f;

    /// <summary>How far they go to each side and away, and how high.</summary>
    public Vector3 Room { get; set; } = new(7, 2.4f, 2);

    public override void Draw(Quads quads)
    {
        var color = Color.ToVector();
        for (int i = 0; i < Count; i++)
        {
            float shown = MathF.Max(0, Swing(i, 4, 3 + i % 3));
            if (shown == 0) continue;
            var home = new Vector3(Noise(i, 1) * 2 - 1, Noise(i, 2), Noise(i, 3) * 2 - 1);
            var at = Transform.Position + home * Room + new Vector3(0.5f * Swing(i, 5, 1), 0.3f * Swing(i, 6, 2), 0);
            quads.Billboard(Stamps.Dot, at, Size * 2.6f, 0, Quads.Rgba(color, 0.28f * shown));
            quads.Billboard(Stamps.Dot, at + new Vector3(0, 0, -0.01f), Size, 0, Quads.Rgba(Vector3.Lerp(color, Vector3.One, 0.4f), shown));
        }
    }

    /// <summary>From -1 to 1 and back, so many times in a round.</summary>
    float Swing(int i, int seed, int times) => MathF.Sin((Age / Round % 1 * times + i * 0.381f + seed * 0.27f) * MathF.Tau);
}
