namespace Fablemarch.Game;

/// <summary>
/// Curves and random numbers for visual effects. A random number depends only on its arguments, so an effect looks the
/// same at the same age.
/// </summary>
public static class EffectMath
{
    public static float EaseOut(float t) => 1 - MathF.Pow(1 - Math.Clamp(t, 0, 1), 3);

    public static float Fade(float t, float from) => Math.Clamp((1 - t) / (1 - from), 0, 1);

    public static float Noise(int i, int seed = 0) => HashNoise.ValueAt(i, seed);

    /// <summary>Random direction for a particle, rarely downwards.</summary>
    public static Vector3 RandomDirection(int i, int seed)
    {
        float a = Noise(i, seed) * MathF.Tau, up = Noise(i, seed + 1) * 1.4f - 0.3f,
            r = MathF.Sqrt(MathF.Max(0, 1 - up * up));
        return new(r * MathF.Cos(a), up, r * MathF.Sin(a));
    }
}
