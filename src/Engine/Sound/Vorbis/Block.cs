namespace Fablemarch.Engine;

/// <summary>
/// Transform for one of the two block lengths of a sound. It converts a spectrum to samples and has the curve by which
/// blocks are blended.
/// </summary>
sealed class Block
{
    readonly Vector2[] before, after, turns;
    readonly int[] shuffled;

    public Block(int length)
    {
        int half = length / 2, quarter = length / 4;
        Length = length;
        Fade = new float[half];
        before = new Vector2[quarter];
        after = new Vector2[quarter];
        turns = new Vector2[quarter];
        shuffled = new int[quarter];
        for (int i = 0; i < half; i++)
        {
            double rise = Math.Sin((i + 0.5) / half * Math.PI / 2);
            Fade[i] = (float)Math.Sin(Math.PI / 2 * Math.Pow(rise, 2));
        }
        for (int i = 0; i < quarter; i++)
        {
            before[i] = Turn((i + 0.25) / length);
            after[i] = Turn((double)i / length);
            turns[i] = Turn((double)i / quarter);
            shuffled[i] = shuffled[i / 2] / 2 + i % 2 * quarter / 2;
        }
    }

    public int Length { get; }

    /// <summary>Curve from 0 to 1 over half the block, by which a block is faded in.</summary>
    public float[] Fade { get; }

    /// <summary>
    /// The inverse modified discrete cosine transform, computed by a Fourier transform of a quarter of the length.
    /// </summary>
    /// <param name="spectrum">Half as many values as the block is long. They are overwritten.</param>
    public void Transform(Span<float> spectrum, Span<float> samples)
    {
        int half = Length / 2, quarter = Length / 4;
        Span<Vector2> waves = stackalloc Vector2[quarter];
        for (int i = 0; i < quarter; i++)
            waves[shuffled[i]] = Times(new(spectrum[2 * i], spectrum[half - 1 - 2 * i]), before[i]);
        for (int span = 1, stride = quarter / 2; span < quarter; span *= 2, stride /= 2)
            for (int first = 0; first < quarter; first += 2 * span)
                for (int i = 0; i < span; i++)
                {
                    Vector2 even = waves[first + i], odd = Times(waves[first + i + span], turns[i * stride]);
                    (waves[first + i], waves[first + i + span]) = (even + odd, even - odd);
                }
        for (int i = 0; i < quarter; i++)
        {
            var wave = Times(waves[i], after[i]);
            (spectrum[2 * i], spectrum[half - 1 - 2 * i]) = (wave.X, -wave.Y);
        }

        // Each half of the block is symmetrical.
        for (int i = 0; i < quarter; i++)
        {
            (samples[i], samples[half - 1 - i]) = (spectrum[quarter + i], -spectrum[quarter + i]);
            samples[half + quarter + i] = samples[half + quarter - 1 - i] = -spectrum[i];
        }
    }

    /// <summary>Returns a complex number on the unit circle.</summary>
    static Vector2 Turn(double share) => new((float)Math.Cos(Math.Tau * share), (float)-Math.Sin(Math.Tau * share));

    /// <summary>Multiplies two complex numbers.</summary>
    static Vector2 Times(Vector2 a, Vector2 b) => new(a.X * b.X - a.Y * b.Y, a.X * b.Y + a.Y * b.X);
}
