using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>Effect of a small rain cloud above an exhausted unit.</summary>
public sealed class RainCloudEffect : Effect
{
    const int DropCount = 12;

    /// <summary>Positions (x, y) and sizes (z) of the parts of the cloud.</summary>
    static IReadOnlyList<Vector3> Puffs { get; } =
        [new(-0.75f, 0, 0.42f), new(0.75f, 0.02f, 0.4f), new(-0.3f, 0.22f, 0.52f), new(0.34f, 0.2f, 0.48f),
            new(0, -0.02f, 0.5f)];

    public Color Color { get; set; } = new(129, 120, 168);

    public Color Rain { get; set; } = new(163, 203, 238);

    public override void Draw(Quads quads)
    {
        var (top, size) = (Transform.Position, 0.6f);
        if (Object.GetAbove<ReactionPose>() is { } pose)
        {
            size = Math.Clamp(VisualSize.Of(pose.Object).Girth * 0.6f, 0.5f, 0.85f);
            // The cloud stays above the head. That of a large unit is high even while the unit lies.
            float high = MathF.Max(pose.Top.Y + pose.Transform.Position.Y, top.Y + 1.1f * size);
            top = (pose.Transform.Position + pose.Top) with { Y = high };
        }
        top += new Vector3(0, 0.35f * size, -0.8f * size);
        var (dark, light) = (Color.ToVector() * 0.35f, Color.ToVector());
        for (int i = 0; i < DropCount; i++)
        {
            float fallen = (Age * 1.6f + Noise(i, 4)) % 1;
            var at = top + new Vector3((Noise(i, 5) * 2 - 1) * size, -fallen * 1.5f * size, 0);
            uint start = Quads.Rgba(Rain.ToVector(), 1 - fallen), end = Quads.Rgba(Vector3.One, 1 - fallen);
            quads.Line(EffectSprite.Full, at, at - new Vector3(0, 0.26f * size, 0), 0.035f * size, start, end);
        }
        for (int i = 0; i < Puffs.Count; i++) Puff(Puffs[i], 0.06f, 0, dark);
        for (int i = 0; i < Puffs.Count; i++) Puff(Puffs[i], 0, -0.02f, light);

        void Puff(Vector3 puff, float edge, float near, Vector3 color)
        {
            var place = top + new Vector3(puff.X + 0.05f * MathF.Sin(Age * 1.3f), puff.Y, near) * size;
            quads.Billboard(EffectSprite.Dot, place, (puff.Z + edge) * size, 0, Quads.Rgba(color, 1));
        }
    }
}
