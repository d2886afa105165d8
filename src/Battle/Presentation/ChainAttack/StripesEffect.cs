using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>Effect of a coloured background with moving stripes of light behind a figure.</summary>
public sealed class StripesEffect : Effect
{
    const int BroadStripeCount = 9, ThinStripeCount = 34;
    const int CurvePieces = 12; // Number of straight pieces of which a bent stripe consists.

    public StripesEffect() => Length = 0;

    /// <summary>Colour of the background.</summary>
    public Color Deep { get; set; } = new(160, 31, 54);

    public Color Color { get; set; } = new(222, 58, 75);

    public Color Light { get; set; } = new(249, 163, 163);

    /// <summary>Slope of the stripes in degrees.</summary>
    public float Tilt { get; set; } = 24;

    /// <summary>Curvature of the stripes to both sides. 0 for straight ones.</summary>
    public float Bend { get; set; }

    public float Wide { get; set; } = 26;

    public float High { get; set; } = 15;

    /// <summary>Speed factor of the stripes.</summary>
    public float Pace { get; set; } = 1;

    /// <summary>
    /// Colour that covers the whole background during a still picture. Its opacity defines how much it covers.
    /// </summary>
    public Color Held { get; set; }

    public override void Draw(Quads quads)
    {
        var at = Transform.Position;
        if (Held.A == 255)
        {
            Sheet(quads, at, Quads.Rgba(Held.ToVector(), 1));
            return;
        }
        Sheet(quads, at, Quads.Rgba(Deep.ToVector(), 1));
        var (sine, cosine) = MathF.SinCos(Tilt * MathF.PI / 180);
        Vector3 along = new(cosine, sine, 0), across = new(-sine, cosine, 0);
        float reach = Wide * 0.62f, apart = (Wide * MathF.Abs(sine) + High * cosine) / BroadStripeCount;
        for (int i = 0; i < BroadStripeCount; i++)
        {
            float place = ((i + Age * Pace * 0.55f) % BroadStripeCount - BroadStripeCount / 2f) * apart;
            float thick = apart * (0.2f + 0.12f * (i % 3));
            Band(quads, at, along * reach, across, place, thick, Quads.Rgba(Color.ToVector(), 1));
            Band(quads, at, along * reach, across, place + thick * 1.5f, thick * 0.16f,
                Quads.Rgba(Light.ToVector(), 0.85f));
        }
        for (int i = 0; i < ThinStripeCount; i++)
        {
            float pace = Pace * (0.9f + 0.8f * Noise(i, 2));
            float s = (Noise(i, 1) + Age * pace) % 1.3f - 0.15f;
            float place = (Noise(i, 3) - 0.5f) * apart * BroadStripeCount;
            float length = 0.08f + 0.2f * Noise(i, 4);
            Vector3 head = On(s * 2 - 1), tail = On((s - length) * 2 - 1);
            Vector3 broad = across * (0.03f + 0.07f * Noise(i, 5)), narrow = broad * 0.2f;
            uint light = Quads.Rgba(Lighten(Light.ToVector(), 0.5f), 0.95f), none = Quads.Rgba(Light.ToVector(), 0);
            quads.Quad(EffectSprite.Full, tail + narrow, head + broad, head - broad, tail - narrow, none, light);

            Vector3 On(float share) => at + along * (share * reach) + across * (place + Swing(share));
        }
    }

    void Sheet(Quads quads, Vector3 at, uint color)
    {
        Vector3 x = new(Wide / 2, 0, 0), y = new(0, High / 2, 0);
        at += new Vector3(0, 0, 0.02f); // Behind the stripes.
        quads.Quad(EffectSprite.Full, at - x + y, at + x + y, at + x - y, at - x - y, color, color);
    }

    void Band(Quads quads, Vector3 at, Vector3 reach, Vector3 across, float place, float thick, uint color)
    {
        int steps = Bend == 0 ? 1 : CurvePieces;
        var half = across * thick;
        for (int i = 0; i < steps; i++)
        {
            Vector3 from = On(i * 2f / steps - 1), to = On((i + 1) * 2f / steps - 1);
            quads.Quad(EffectSprite.Full, from + half, to + half, to - half, from - half, color, color);
        }

        Vector3 On(float share) => at + reach * share + across * (place + Swing(share));
    }

    /// <summary>Sideways movement of the stripes.</summary>
    float Swing(float share) => Bend == 0 ? 0 : Bend * MathF.Sin(share * 5 + Age * Pace * 1.4f);
}
