namespace Fablemarch.Game;

/// <summary>
/// Curves and random numbers for visual effects. A random number depends only on its arguments, so an effect looks the
/// same at the same age.
/// </summary>
public static class EffectMath
{
    public static float EaseOut(float t) => 1 - MathF.Pow(1 - Math.Clamp(t, 0, 1), 3);

    /// <summary>Easing function from 0 to 1 that goes a little beyond 1 before its end.</summary>
    public static float Back(float t)
    {
        float left = Math.Clamp(t, 0, 1) - 1;
        return 1 + 2.7f * MathF.Pow(left, 3) + 1.7f * MathF.Pow(left, 2);
    }

    public static float Fade(float t, float from) => Math.Clamp((1 - t) / (1 - from), 0, 1);

    /// <summary>Moves a value nearer to a goal, but not farther than one step.</summary>
    public static float Approach(float value, float goal, float step) =>
        value + Math.Clamp(goal - value, -step, step);

    public static float Noise(int i, int seed = 0) => HashNoise.ValueAt(i, seed);

    /// <summary>Mixes a colour with a share of white, from 0 to 1.</summary>
    public static Vector3 Lighten(Vector3 color, float share) => Vector3.Lerp(color, Vector3.One, share);

    /// <summary>Returns a point above a horizontal circle around the origin.</summary>
    /// <param name="angle">In radians.</param>
    public static Vector3 OnCircle(float angle, float radius, float height = 0) =>
        new(MathF.Cos(angle) * radius, height, MathF.Sin(angle) * radius);

    /// <summary>Height of a piece of paper that turns over in the air, divided by its width.</summary>
    /// <param name="angle">In radians.</param>
    public static float Flip(float angle, float least = 0.35f) => least + (1 - least) * MathF.Abs(MathF.Cos(angle));

    /// <summary>Random direction for a particle, rarely downwards.</summary>
    public static Vector3 RandomDirection(int i, int seed)
    {
        float angle = Noise(i, seed) * MathF.Tau, up = Noise(i, seed + 1) * 1.4f - 0.3f;
        float radius = MathF.Sqrt(MathF.Max(0, 1 - up * up));
        return new(radius * MathF.Cos(angle), up, radius * MathF.Sin(angle));
    }
}
