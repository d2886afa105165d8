using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>
/// Effect of many particles in the wind, in a whole section of the stage. Particles that leave the section return on
/// its other side.
/// </summary>
public sealed class WeatherEffect : Effect
{
    /// <summary>
    /// Distance from the edges of the area within which particles grow to full size, as a share of the area.
    /// </summary>
    const float EdgeShare = 0.08f;

    public WeatherEffect() => Length = 0;

    public EffectSprite What { get; set; } = EffectSprite.Dot;

    public int Count { get; set; } = 60;

    public Color Color { get; set; } = new(255, 255, 255);

    /// <summary>Share of a particle's light that is added to the background, from 0 to 1.</summary>
    public float Glow { get; set; }

    public float Size { get; set; } = 0.07f;

    /// <summary>Height of a particle divided by its width.</summary>
    public float Stretch { get; set; } = 1;

    /// <summary>Speed of the particles in units of length per second.</summary>
    public Vector3 Wind { get; set; } = new(0.4f, -1, 0);

    /// <summary>Distance by which the particles swing to both sides.</summary>
    public float Sway { get; set; } = 0.2f;

    public Vector3 Room { get; set; } = new(27, 6, 15);

    public override void Draw(Quads quads)
    {
        var (color, corner) = (Color.ToVector(), Transform.Position - new Vector3(Room.X, 0, Room.Z) / 2);
        for (int i = 0; i < Count; i++)
        {
            float pace = 0.7f + 0.6f * Noise(i, 4), swing = Age * pace * 1.5f + i;
            float x = Share(i, 1, Wind.X * pace / Room.X);
            float y = Share(i, 2, Wind.Y * pace / Room.Y);
            float z = Share(i, 3, Wind.Z * pace / Room.Z);
            float shown = Color.A / 255f * AtEdge(x) * AtEdge(y) * AtEdge(z);
            var sway = new Vector3(MathF.Sin(swing), 0, MathF.Cos(swing * 0.7f)) * Sway;
            var at = corner + new Vector3(x, y, z) * Room + sway;
            quads.Billboard(What, at, Size * (0.6f + 0.8f * Noise(i, 5)), What == EffectSprite.Leaf ? swing : 0,
                Quads.Rgba(color, shown, Glow), Stretch);
        }

        float Share(int i, int seed, float speed)
        {
            float at = (Noise(i, seed) + Age * speed) % 1;
            return at < 0 ? at + 1 : at;
        }
    }

    /// <summary>Opacity, which is lower at both ends.</summary>
    static float AtEdge(float share) => MathF.Min(1, MathF.Min(share, 1 - share) / EdgeShare);
}
