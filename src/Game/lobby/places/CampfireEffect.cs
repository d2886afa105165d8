using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Game;

/// <summary>A fire to sit at: flames that lick, embers that rise, and its light on the ground round it.</summary>
public sealed class CampfireEffect : Effect
{
    static readonly Vector3 Heart = new(1, 0.93f, 0.62f), Flame = new(1, 0.66f, 0.2f), Edge = new(0.93f, 0.3f, 0.13f), Warm = new(1, 0.6f, 0.26f);

    public CampfireEffect() => Length = 0;

    public float Size { get; set; } = 1;

    /// <summary>How far its light reaches over the ground, in its own sizes.</summary>
    public float Reach { get; set; } = 4.4f;

    public override void Draw(Quads quads)
    {
        var at = Transform.Position;
        float flicker = 1 + 0.04f * MathF.Sin(Age * 9) + 0.03f * MathF.Sin(Age * 17.3f), reach = Size * Reach * flicker;
        quads.Ground(Stamps.Soft, at + new Vector3(0, 0.04f, 0), reach, reach * 0.8f, 0, Quads.Rgba(Warm, 0.5f, 1));
        quads.Billboard(Stamps.Soft, at + new Vector3(0, Size * 0.7f, 0), Size * 2.4f * flicker, 0, Quads.Rgba(Warm, 0.34f, 1));
        Tongues(quads, at, 11, 0.52f, Edge, 0);
        Tongues(quads, at, 9, 0.4f, Flame, 20);
        Tongues(quads, at, 6, 0.24f, Heart, 40);
        for (int i = 0; i < 14; i++)
        {
            float s = (Age * (0.22f + 0.16f * Noise(i, 7)) + Noise(i, 8)) % 1;
            var way = new Vector3((Noise(i, 9) - 0.5f) * (0.7f + s * 1.6f) + 0.14f * MathF.Sin(Age * 2 + i), 0.5f + s * 3.4f, (Noise(i, 10) - 0.5f) * 0.6f);
            quads.Billboard(Stamps.Dot, at + way * Size, Size * 0.035f * (1.3f - s), 0, Quads.Rgba(Flame, (1 - s) * MathF.Min(1, s * 6), 0.8f));
        }
    }

    /// <summary>Round at the foot, thin at the tip; each climbs and is followed by the next.</summary>
    void Tongues(Quads quads, Vector3 at, int count, float wide, Vector3 color, int seed)
    {
        for (int i = 0; i < count; i++)
        {
            float s = (Age * (1.1f + 0.5f * Noise(i, seed + 1)) + Noise(i, seed + 2)) % 1, side = (Noise(i, seed + 3) - 0.5f) * 1.1f * wide * (1 - s * 0.8f);
            var foot = at + new Vector3(side + 0.05f * MathF.Sin(Age * 6 + i), wide * (0.35f + 2.5f * s), -0.02f * seed / 20) * Size;
            quads.Billboard(Stamps.Dot, foot, Size * wide * 0.62f * (1 - s) * MathF.Min(1, 0.5f + s * 4), 0, Quads.Rgba(color, 1), 1.5f);
        }
    }
}
