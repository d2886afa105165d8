using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Lobby;

/// <summary>
/// Draws the light around candles, windows and lamps. One effect can draw several lights, at positions relative to its
/// object: <c>points="-3 1 0; 3 1 0"</c>. Without points, it draws a single light at its object.
/// </summary>
public sealed class CandleEffect : Effect
{
    public CandleEffect() => Length = 0;

    /// <summary>Positions of the lights, relative to the object.</summary>
    public List<Vector3> Points { get; set; } = [];

    public float Size { get; set; } = 0.9f;

    public Color Color { get; set; } = new(255, 190, 92);

    /// <summary>
    /// Size of the light on the ground, as a multiple of its normal size. 0 draws none. The ground lies at the height
    /// of the object.
    /// </summary>
    public float Pool { get; set; } = 1;

    /// <summary>Brightness of the lights, from 0 to 1.</summary>
    public float Light { get; set; } = 0.5f;

    /// <summary>Radius of the flame that is drawn at each light. 0 if the scene already contains flames.</summary>
    public float Flame { get; set; }

    /// <summary>
    /// Number of additional lights, which stand in two parallel rows. The first row leads from <see cref="From"/>
    /// towards <see cref="To"/>.
    /// </summary>
    public int Row { get; set; }

    public Vector3 From { get; set; }

    public Vector3 To { get; set; }

    /// <summary>Offset from the first row to the second.</summary>
    public Vector3 Across { get; set; }

    /// <summary>
    /// Number of lights for which there is room between <see cref="From"/> and <see cref="To"/>. It sets the distance
    /// between them: with a smaller <see cref="Row"/>, the rows end earlier.
    /// </summary>
    public int Room { get; set; } = 40;

    public override void Draw(Quads quads)
    {
        var color = Color.ToVector();
        for (int i = 0; i < Math.Max(1, Points.Count + Row); i++)
        {
            float slow = 0.07f * MathF.Sin(Age * 7 + i * 2.3f);
            float fast = 0.05f * MathF.Sin(Age * 13.7f + i);
            float flicker = 0.9f + slow + fast, size = Size * flicker;
            var at = Transform.Position + PlaceOf(i);
            if (Pool > 0)
                quads.Ground(EffectSprite.Soft, at with { Y = Transform.Position.Y + 0.04f }, size * 1.9f * Pool,
                    size * 1.5f * Pool, 0, Quads.Rgba(color, Light * 0.5f, 1));
            quads.Billboard(EffectSprite.Soft, at, size, 0, Quads.Rgba(color, Light * 0.7f, 1));
            quads.Billboard(EffectSprite.Soft, at, size * 0.32f, 0, Quads.Rgba(1, 0.95f, 0.78f, Light, 1));
            if (Flame <= 0) continue;
            quads.Billboard(EffectSprite.Dot, at, Flame * flicker, 0, Quads.Rgba(1, 0.66f, 0.2f, 1), 1.8f);
            quads.Billboard(EffectSprite.Dot, at - new Vector3(0, Flame * 0.4f, 0), Flame * 0.5f, 0,
                Quads.Rgba(1, 0.95f, 0.72f, 1), 1.5f);
        }
    }

    Vector3 PlaceOf(int candle)
    {
        if (candle < Points.Count) return Points[candle];
        return Row > 0 ? InRow(candle - Points.Count) : default;
    }

    /// <summary>Returns the position of one of several candles.</summary>
    Vector3 InRow(int i) => Vector3.Lerp(From, To, i / 2 * 2 / (float)Room) + (i % 2 == 0 ? default : Across);
}
