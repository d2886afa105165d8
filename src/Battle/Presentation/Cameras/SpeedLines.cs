using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>
/// Effect of passing lines while the camera moves to the right. PERF: replaces motion blur, which would be much slower.
/// </summary>
public sealed class SpeedLines : Effect
{
    const int LineCount = 30;
    const float SmallestDistance = 7; // Distance of the nearest line from the camera, in metres.
    const float DistanceRange = 6; // Distance between the nearest and the farthest line.
    const float LineSpeed = 1.6f; // Number of times per second that a line crosses the picture.
    const float FadeInSeconds = 0.25f; // Seconds in which all lines appear.

    public SpeedLines() => Length = 0;

    public override void Draw(Quads quads)
    {
        float half = MathF.Tan((Object.Get<Camera>()?.FieldOfView ?? 35) * MathF.PI / 360);
        float clear = MathF.Min(1, Age / FadeInSeconds);
        var eye = Transform.Position;
        var ahead = Transform.Forward;
        var right = Transform.Right;
        var up = Transform.Up;
        for (int i = 0; i < LineCount; i++)
        {
            float far = SmallestDistance + DistanceRange * Noise(i, 1), high = half * far, wide = high * 2.4f;
            float pace = LineSpeed * (0.7f + 0.6f * Noise(i, 2)), along = (Age * pace + Noise(i, 3)) % 1;
            float aside = wide * (1 - 2 * along), length = wide * (0.15f + 0.25f * Noise(i, 5));
            float level = Noise(i, 4) * 2 - 1;
            var from = eye + ahead * far + up * (level * high) + right * aside;
            float seen = clear * MathF.Abs(level) * 0.55f; // There are none in the middle, where the heroes are.
            quads.Line(EffectSprite.Full, from, from + right * length, high * 0.0035f, Quads.Rgba(1, 1, 1, seen),
                Quads.Rgba(1, 1, 1, 0));
        }
    }
}
