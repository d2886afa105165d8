using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>Effect of rain in front of a camera, with occasional lightning.</summary>
public sealed class RainFilter : Effect
{
    const int MaxDrops = 400; // Number of drops in the strongest rain.
    const float SmallestDistance = 5; // Distance of the nearest drop from the camera, in metres.
    const float DistanceRange = 9; // Distance between the nearest and the farthest drop.
    const float FallSpeed = 5; // Number of times per second that a drop falls through the picture.

    public RainFilter() => Length = 0;

    /// <summary>Opacity of the rain, from 0 to 1.</summary>
    public float Fade { get; set; } = 0.5f;

    /// <summary>Density of the rain, from 0 to 1.</summary>
    public float Intensity { get; set; } = 0.4f;

    /// <summary>Slope of the falling rain: distance to the side per unit of height.</summary>
    public float Lean { get; set; }

    public float DropSize { get; set; } = 1;

    public bool Storm { get; set; }

    public override void Draw(Quads quads)
    {
        float half = MathF.Tan((Object.Get<Camera>()?.FieldOfView ?? 35) * MathF.PI / 360);
        var eye = Transform.Position;
        var ahead = Transform.Forward;
        var right = Transform.Right;
        var up = Transform.Up;
        var fall = Vector3.Normalize(right * Lean - up);
        for (int i = 0; i < MaxDrops * Intensity; i++)
        {
            float far = SmallestDistance + DistanceRange * Noise(i, 1), high = half * far * 1.3f, wide = high * 2;
            float s = (Age * FallSpeed * (0.8f + 0.4f * Noise(i, 2)) + Noise(i, 3)) % 1;
            float aside = wide * (Noise(i, 4) * 2 - 1);
            var at = eye + ahead * far + right * aside + up * high + fall * (s * high * 2);
            quads.Line(EffectSprite.Full, at, at + fall * (0.26f * DropSize), 0.012f * DropSize, Quads.Rgba(1, 1, 1, 0),
                Quads.Rgba(0.88f, 0.95f, 1, Fade));
        }

        Cover(Quads.Rgba(0.2f, 0.26f, 0.42f, Fade * 0.35f));
        float flash = Storm ? FindFlash(Age / Speed) : 0;
        if (flash > 0.3f) Cover(Quads.Rgba(1, 1, 1, flash * 0.35f));

        void Cover(uint color)
        {
            Vector3 middle = eye + ahead * SmallestDistance, half = up * SmallestDistance;
            Vector3 from = middle - right * SmallestDistance, to = middle + right * SmallestDistance;
            quads.Quad(EffectSprite.Full, from + half, to + half, to - half, from - half, color, color);
        }
    }

    /// <summary>Returns the strength of the lightning, from 0 to 1. A new one flashes every 7 seconds.</summary>
    static float FindFlash(float seconds) => MathF.Max(0, 1 - seconds % 7 * 5) * Noise((int)(seconds / 7), 5);
}
