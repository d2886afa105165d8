using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Lobby;

/// <summary>Draws a campfire with flames, rising sparks and light on the ground around it.</summary>
public sealed class CampfireEffect : Effect
{
    static readonly Vector3 Heart = new(1, 0.93f, 0.62f), Flame = new(1, 0.66f, 0.2f), Edge = new(0.93f, 0.3f, 0.13f),
        Warm = new(1, 0.6f, 0.26f);

    public CampfireEffect() => Length = 0;

    public float Size { get; set; } = 1;

    /// <summary>Radius of the light on the ground, as a multiple of <see cref="Size"/>.</summary>
    public float Reach { get; set; } = 4.4f;

    public override void Draw(Quads quads)
    {
        var at = Transform.Position;
        float flicker = 1 + 0.04f * MathF.Sin(Age * 9) + 0.03f * MathF.Sin(Age * 17.3f);
        float reach = Size * Reach * flicker;
        quads.Ground(EffectSprite.Soft, at + new Vector3(0, 0.04f, 0), reach, reach * 0.8f, 0,
            Quads.Rgba(Warm, 0.5f, 1));
        quads.Billboard(EffectSprite.Soft, at + new Vector3(0, Size * 0.7f, 0), Size * 2.4f * flicker, 0,
            Quads.Rgba(Warm, 0.34f, 1));
        Tongue(quads, at, 0.8f, 1.5f, Edge, 0);
        Tongue(quads, at + new Vector3(-0.3f, 0, -0.01f) * Size, 0.46f, 0.95f, Edge, 2);
        Tongue(quads, at + new Vector3(0.32f, 0, -0.01f) * Size, 0.44f, 1.1f, Edge, 4);
        Tongue(quads, at + new Vector3(-0.03f, 0, -0.04f) * Size, 0.6f, 1.05f, Flame, 1);
        Tongue(quads, at + new Vector3(0.03f, 0, -0.08f) * Size, 0.36f, 0.6f, Heart, 3);
        for (int i = 0; i < 14; i++) DrawSpark(quads, at, i);
    }

    void DrawSpark(Quads quads, Vector3 at, int i)
    {
        float speed = 0.22f + 0.16f * Noise(i, 7);
        float risen = (Age * speed + Noise(i, 8)) % 1; // Share of its way.
        float sway = 0.14f * MathF.Sin(Age * 2 + i);
        float x = (Noise(i, 9) - 0.5f) * (0.7f + risen * 1.6f) + sway;
        var offset = new Vector3(x, 0.5f + risen * 3.4f, (Noise(i, 10) - 0.5f) * 0.6f) * Size;
        float shown = (1 - risen) * MathF.Min(1, risen * 6);
        quads.Billboard(EffectSprite.Dot, at + offset, Size * 0.035f * (1.3f - risen), 0,
            Quads.Rgba(Flame, shown, 0.8f));
    }

    /// <summary>
    /// Draws one flame of the fire. It is wide at the bottom and thin at the top. Its tip sways, and its height
    /// changes.
    /// </summary>
    void Tongue(Quads quads, Vector3 at, float wide, float high, Vector3 color, int seed)
    {
        const int Steps = 16; // Number of dots from which a flame is drawn.
        float slow = 0.12f * MathF.Sin(Age * 7.3f + seed * 1.7f);
        float fast = 0.06f * MathF.Sin(Age * 12.1f + seed);
        high *= 0.9f + slow + fast;
        for (int i = 0; i < Steps; i++)
        {
            float share = i / (Steps - 1f); // 0 at the foot of the flame, 1 at its tip.
            float sway = share * share * 0.3f * MathF.Sin(Age * 5.2f + seed - share * 2.4f);
            var offset = new Vector3(sway * wide * 1.6f, wide * 0.5f + share * high, -0.001f * i) * Size;
            quads.Billboard(EffectSprite.Dot, at + offset, Size * wide * GetWidth(share) * 0.9f, 0,
                Quads.Rgba(color, 1));
        }
    }

    /// <summary>Returns the relative width of a flame between its foot (0) and its tip (1).</summary>
    static float GetWidth(float share)
    {
        float belly = 0.62f + 0.38f * MathF.Sin(MathF.PI * MathF.Min(1, share + 0.35f));
        return MathF.Sqrt(MathF.Max(0, 1 - share)) * belly * (1 - 0.45f * share);
    }
}
