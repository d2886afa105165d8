using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>
/// Effect of a page that turns in front of a camera. Halfway it covers the whole screen, so that the scene behind it
/// can be changed.
/// </summary>
public sealed class PageTurnEffect : Effect
{
    const int Columns = 22; // Number of pieces across the page. With more, the curve of the page is smoother.
    const int Rows = 15; // Number of lines of text that are drawn on the page.
    const float CameraDistance = 0.62f; // Distance of the page from the camera, in metres.
    const float MaxAspectRatio = 2.25f; // Width divided by height of the widest possible window.

    public PageTurnEffect() => Length = 0.46f;

    public Color Paper { get; set; } = new(246, 232, 203);

    public Color Ink { get; set; } = new(201, 170, 120);

    /// <summary>Colour of the picture that is printed on the page.</summary>
    public Color Print { get; set; } = new(222, 58, 75);

    /// <summary>Position of the page's free edge. Texts of the old page stay visible on its left.</summary>
    public Vector3 Edge => On(0, 0);

    float High => CameraDistance * MathF.Tan((Object.GetAbove<Camera>()?.FieldOfView ?? 40) * MathF.PI / 360) * 1.04f;

    // Positions of both edges in halves of the picture.
    float Free => float.Lerp(1.25f, -1.5f, Ease(Progress / 0.62f));

    float Spine => float.Lerp(1.3f, -1.35f, Ease((Progress - 0.36f) / 0.64f));

    public override void Draw(Quads quads)
    {
        float free = Free, spine = Spine, high = High, wide = high * MaxAspectRatio;
        if (spine - free < 0.001f) return;
        var right = Transform.Right;
        var up = Transform.Up;
        var ahead = Transform.Forward;
        var eye = Transform.Position;

        Shade(free, free - 0.35f, 0.5f);
        Shade(spine, spine + 0.5f, 0.55f);
        for (int i = 0; i < Columns; i++)
            Fill(EffectSprite.Full, Paper, i / (float)Columns, (i + 1f) / Columns, 1.1f, -1.1f);
        for (int i = 1; i < Columns - 1; i++)
        {
            float a = i / (float)Columns, b = (i + 1f) / Columns;
            for (int row = 0; row < Rows; row++)
            {
                float y = 0.86f - row * 0.122f;
                bool isPicture = a is > 0.29f and < 0.68f && y is < 0.72f and > -0.5f;
                if (!isPicture && Noise(i / 3 * 31 + row, 4) > 0.14f) Fill(EffectSprite.Full, Ink, a, b, y, y - 0.022f);
            }
        }
        Fill(EffectSprite.Rune, Print, 0.34f, 0.66f, 0.7f, -0.46f);
        Fill(EffectSprite.Star, Print, 0.44f, 0.56f, 0.34f, -0.1f);

        void Fill(EffectSprite sprite, Color color, float from, float to, float top, float bottom) =>
            quads.Quad(sprite, On(from, top), On(to, top), On(to, bottom), On(from, bottom), Tone(color, from),
                Tone(color, to));

        // The page is darker at both edges.
        static uint Tone(Color color, float share)
        {
            float light = MathF.Sin(MathF.Min(1, share * 1.25f + 0.12f) * MathF.PI);
            return Quads.Rgba(color.ToVector() * (0.74f + 0.3f * light), 1);
        }

        void Shade(float from, float to, float dark)
        {
            Vector3 At(float x, float y) => eye + ahead * CameraDistance + right * (x * wide) + up * (y * high);
            quads.Quad(EffectSprite.Full, At(from, 1.1f), At(to, 1.1f), At(to, -1.1f), At(from, -1.1f),
                Quads.Rgba(0.13f, 0.07f, 0.12f, dark), Quads.Rgba(0.13f, 0.07f, 0.12f, 0));
        }
    }

    /// <summary>Returns a point of the page while it turns.</summary>
    Vector3 On(float share, float y)
    {
        // The page bulges towards the camera.
        float curl = MathF.Sin(share * MathF.PI) * 0.5f + (1 - share) * 0.25f;
        float ahead = CameraDistance * (1 - 0.2f * curl);
        float aside = float.Lerp(Free, Spine, share) * High * MaxAspectRatio;
        float above = y * High * (1 + 0.04f * (1 - share));
        return Transform.Position + Transform.Forward * ahead + Transform.Right * aside + Transform.Up * above;
    }

    static float Ease(float t)
    {
        t = Math.Clamp(t, 0, 1);
        return t * t * (3 - 2 * t);
    }
}
