namespace Fablemarch.Battle;

/// <summary>Draws one piece of a range marker flat on the ground: a fan or a strip.</summary>
public sealed class SkillRangeMarker : Effect
{
    public enum Form { Fan, Strip }

    /// <summary>
    /// Real seconds in which the marker disappears. In the slow motion of a last blow, it would otherwise cover the
    /// ground for a long time.
    /// </summary>
    public const float FadeOutSeconds = 0.18f;

    const float FadeInSeconds = 0.12f; // Seconds in which the marker appears.
    const float RimWidth = 0.09f; // Width of the white edge, in world units.
    const float GlowWidth = 0.55f; // Width of the brighter area inside the edge, in world units.
    const float LargestClearRadius = 9; // Radius in world units above which a marker is fainter.
    const float QuietOpacity = 0.6f; // Factor for the opacity of the blue team's markers.

    const float WeakOpacity = 0.3f; // Factor for the opacity while a prop shows where the skill strikes.

    double appeared, weakened = double.MaxValue, left = double.MaxValue;

    public SkillRangeMarker() => Length = 0;

    public Form Shape { get; set; }

    /// <summary>
    /// Angle that the fan covers: 0.25 is a quarter of a circle, and 0.5, the largest, half a circle.
    /// </summary>
    public float Amount { get; set; } = 0.5f;

    /// <summary>Whether the fan extends in the opposite direction of rotation.</summary>
    public bool Mirrored { get; set; }

    /// <summary>Width of a strip, before the object's scale is applied.</summary>
    public float Width { get; set; } = 1;

    /// <summary>
    /// Start of a strip along its length, before the object's scale is applied. The strip has length 1.
    /// </summary>
    public float From { get; set; }

    public Color Color { get; set; } = Color.White;

    /// <summary>Whether the marker is drawn less conspicuously, as for skills of the blue team.</summary>
    public bool Quiet { get; set; }

    /// <summary>
    /// Whether the skill helps the units there. Only the edge of the range is then drawn, because a filled range means
    /// danger.
    /// </summary>
    public bool IsHelp { get; set; }

    float Shown =>
        Math.Clamp((float)(Clock.Now - appeared) / FadeInSeconds, 0, 1)
        * float.Lerp(1, WeakOpacity, Math.Clamp((float)(Clock.Now - weakened) / FadeInSeconds, 0, 1))
        * Math.Clamp(1 - (float)(Clock.RealNow - left) / FadeOutSeconds, 0, 1);

    public void Appear()
    {
        appeared = Clock.Now;
        weakened = left = double.MaxValue;
    }

    public void Weaken() => weakened = Math.Min(weakened, Clock.Now);

    public void Leave() => left = Clock.RealNow;

    public override void Draw(Quads quads)
    {
        var marker = Object.GetAbove<SkillRangeHandler>();
        var middle = marker != null ? marker.Transform.Position : Transform.Position;
        var toWorld = Transform.ToWorld;
        // Very large ranges are fainter, or they would colour the whole picture.
        float hint = MathF.Min(1, LargestClearRadius * 2 / Transform.LocalScale.X);
        float shown = Shown * hint * hint, alpha = Color.A / 255f * shown * (Quiet ? QuietOpacity : 1);

        // A dark colour on ground of another colour looks muddy, so the range is drawn as light with a white edge.
        var color = Color.ToVector();
        color = Vector3.Min(Vector3.One,
            color * color * (Quiet ? new Vector3(3, 5.5f, 1.6f) : new Vector3(1.6f, 2.6f, 1.6f)));
        uint inner = Quads.Rgba(color, IsHelp ? 0 : alpha * 0.42f, glow: 0.25f),
            outer = Quads.Rgba(color, MathF.Min(1, alpha * 1.9f), glow: 0.1f),
            rim = Quads.Rgba(Vector3.Lerp(color, Vector3.One, 0.8f), shown * 0.95f);
        if (Shape == Form.Fan) DrawFan();
        else DrawStrip();

        // The marker's plane stands upright in the scene. It's laid down here, so that its rotation matches the unit's.
        Vector3 At(float x, float y)
        {
            var offset = Vector3.Transform(new Vector3(x, y, 0), toWorld) - middle;
            return middle + new Vector3(-offset.Y, 0, -offset.X);
        }

        void DrawFan()
        {
            const float Radius = 0.5f; // Radius of the fan before the object's scale is applied.
            float inside = Radius - MathF.Min(Radius, RimWidth / Transform.LocalScale.X),
                calm = MathF.Max(0, inside - GlowWidth / Transform.LocalScale.X);
            float angle = MathF.Min(Amount, 0.5f) * MathF.Tau;
            int pieces = Math.Max(2, (int)(angle * 8));
            for (int i = 0; i < pieces; i++)
            {
                Vector3 On(int k, float radius)
                {
                    float a = angle * k / pieces;
                    return At((Mirrored ? -1 : 1) * MathF.Sin(a) * radius, -MathF.Cos(a) * radius);
                }
                quads.Quad(EffectSprite.Full, On(i, 0), On(i, calm), On(i + 1, calm), On(i + 1, 0), inner, inner);
                quads.Quad(EffectSprite.Full, On(i, calm), On(i, inside), On(i + 1, inside), On(i + 1, calm), inner,
                    outer);
                quads.Quad(EffectSprite.Full, On(i, inside), On(i, Radius), On(i + 1, Radius), On(i + 1, inside), rim,
                    rim);
            }
        }

        void DrawStrip()
        {
            float half = Width / 2, inside = half - MathF.Min(half, RimWidth / Transform.LocalScale.X);
            float calm = MathF.Max(0, inside - GlowWidth / Transform.LocalScale.X),
                end = RimWidth / Transform.LocalScale.Y;
            Lane(-calm, calm, From, From + 1, inner, inner);
            for (int side = -1; side <= 1; side += 2)
            {
                Lane(calm * side, inside * side, From, From + 1, inner, outer);
                Lane(inside * side, half * side, From, From + 1, rim, rim);
            }
            Lane(-half, half, From, From + end, rim, rim);
            Lane(-half, half, From + 1 - end, From + 1, rim, rim);
        }

        void Lane(float left, float right, float from, float to, uint atLeft, uint atRight)
        {
            if (left != right)
                quads.Quad(EffectSprite.Full, At(left, from), At(right, from), At(right, to), At(left, to), atLeft,
                    atRight);
        }
    }
}
