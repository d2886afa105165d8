/*
 * Draws a turning page as flat strips between two moving edges, the free one and the spine. Draw
 * works out both edges from Progress, lays down the shadows, then the paper, and last the picture
 * and the lines of writing. On bends each point towards the eye and Tone shades it, so all layers
 * follow the same curve.
 */
using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Game;

/// <summary>
/// A page of the book turns right before the camera that it hangs on. Half way it hides everything: then whoever tells the
/// story changes what lies behind.
/// </summary>
public sealed class PageTurnEffect : Effect
{
    const int Steps = 22, Rows = 15;
    const float Near = 0.62f, Wide = 2.25f; // So wide, by its height, is the widest window.

    public PageTurnEffect() => (Length, Stays) = (0.46f, true);

    public Color Paper { get; set; } = new(246, 232, 203);

    public Color Ink { get; set; } = new(201, 170, 120);

    /// <summary>Of the picture that is printed on it.</summary>
    public Color Print { get; set; } = new(222, 58, 75);

    public override void Draw(Quads quads)
    {
        // Half the height of the view at distance Near, plus 4 percent; dividing by 360 halves the
        // angle and turns it into radians. At 40 degrees high is about 0.235 and wide 0.528.
        float t = Progress, high = Near * MathF.Tan((Object.GetAbove<Camera>()?.FieldOfView ?? 40) * MathF.PI / 360) * 1.04f, wide = high * Wide;
        // The free edge runs during the first 62 percent, the spine only from 36 percent on, and
        // this lag spreads the page out. At t = 0.5 they stand near -1.23 and 0.98.
        float free = float.Lerp(1.25f, -1.5f, Ease(t / 0.62f)), spine = float.Lerp(1.3f, -1.35f, Ease((t - 0.36f) / 0.64f)); // Both edges, in halves of the picture.
        if (spine - free < 0.001f) return;
        var (right, up, ahead, eye) = (Transform.Right, Transform.Up, Transform.Forward, Transform.Position);

        // Shadows go first, so that the page is drawn over them; they fade to nothing away from
        // each edge.
        Shade(free, free - 0.35f, 0.5f);
        Shade(spine, spine + 0.5f, 0.55f);
        for (int i = 0; i < Steps; i++)
        {
            float a = i / (float)Steps, b = (i + 1f) / Steps;
            uint near = Tone(Paper, a), far = Tone(Paper, b);
            quads.Four(Stamps.Full, On(a, 1.1f), On(b, 1.1f), On(b, -1.1f), On(a, -1.1f), near, far);
        }
        for (int i = 1; i < Steps - 1; i++)
        {
            float a = i / (float)Steps, b = (i + 1f) / Steps;
            // True for strips 7 to 14 of the 22.
            bool pictured = a is > 0.3f and < 0.68f;
            if (pictured) quads.Four(Stamps.Full, On(a, 0.62f), On(b, 0.62f), On(b, -0.3f), On(a, -0.3f), Tone(Print, a), Tone(Print, b));
            for (int row = 0; row < Rows; row++)
            {
                float y = 0.86f - row * 0.122f;
                // No writing runs through the picture. The whole division i / 3 gives three
                // neighbouring strips the same noise, so gaps come in pieces of words and not
                // strip by strip.
                if ((pictured && y is < 0.72f and > -0.38f) || Noise(i / 3 * 31 + row, 4) < 0.14f) continue;
                quads.Four(Stamps.Full, On(a, y), On(b, y), On(b, y - 0.03f), On(a, y - 0.03f), Tone(Ink, a), Tone(Ink, b));
            }
        }

        // Share 0 is the free edge, 1 the spine. In the middle curl is 0.625, which brings the
        // paper from 0.62 to about 0.54 before the eye.
        Vector3 On(float share, float y)
        {
            float curl = MathF.Sin(share * MathF.PI) * 0.5f + (1 - share) * 0.25f, depth = Near * (1 - 0.2f * curl); // It bulges towards the spectator.
            return eye + ahead * depth + right * (float.Lerp(free, spine, share) * wide) + up * (y * high * (1 + 0.04f * (1 - share)));
        }

        // Brightest at about 1.04 near share 0.3, then down to 0.74 from 0.7 on to the spine.
        uint Tone(Color color, float share) => Quads.Rgba(color.ToVector() * (0.74f + 0.3f * MathF.Sin(MathF.Min(1, share * 1.25f + 0.12f) * MathF.PI)), 1);

        void Shade(float from, float to, float dark)
        {
            Vector3 At(float x, float y) => eye + ahead * Near + right * (x * wide) + up * (y * high);
            quads.Four(Stamps.Full, At(from, 1.1f), At(to, 1.1f), At(to, -1.1f), At(from, -1.1f), Quads.Rgba(0.13f, 0.07f, 0.12f, dark), Quads.Rgba(0.13f, 0.07f, 0.12f, 0));
        }
    }

    /// <summary>
    /// Starts and ends softly; the clamp holds an edge still before and after its own part of the
    /// time.
    /// </summary>
    static float Ease(float t)
    {
        t = Math.Clamp(t, 0, 1);
        return t * t * (3 - 2 * t);
    }
}
