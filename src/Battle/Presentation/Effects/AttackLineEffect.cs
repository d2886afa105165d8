using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>Effect of a line from an attacker to its target. Its object is placed at the attacker.</summary>
public sealed class AttackLineEffect : Effect
{
    const int LinePieces = 7; // Number of pieces of which the curved line consists.

    public Color Color { get; set; } = new(31, 159, 224);

    public float Size { get; set; } = 1;

    /// <summary>Target at which the line ends. Null for a line that goes straight ahead.</summary>
    [NotCopied]
    public SceneObject? Target { get; set; }

    public override void Draw(Quads quads)
    {
        const float BowShare = 0.2f; // Height of the curve as a share of the distance to the target.
        const float MaxBowHeight = 0.8f; // Largest height of the curved line above a straight one, in metres.
        const float MeleeDistance = 2.5f; // Metres from which an attack counts as one from a distance.
        // Factor for the width beyond MeleeDistance, where a projectile shows the way already.
        const float RangedWidthFactor = 0.6f;
        const float LengthWithoutTarget = 1.5f; // Length of the line in metres if the attack has no target.
        var from = Transform.Position;
        var color = Color.ToVector();
        var t = Progress;
        var end = Target is { Destroyed: false, ActiveInScene: true }
            ? Target.Get<ActorNode>()?.GetTransformFromNode(ActorNode.Type.ModelChest)
            : null;
        var way = end != null ? end.Position - from : Transform.Forward * LengthWithoutTarget;
        float far = way.Length();
        float size = far > MeleeDistance ? Size * RangedWidthFactor : Size;
        float head = EaseOut(t * 5 + 0.3f), tail = EaseOut((t - 0.3f) * 1.5f);
        float fade = Fade(t, 0.6f);
        var bow = new Vector3(0, MathF.Min(MaxBowHeight, BowShare * far), 0);
        Ribbon(0.21f, Quads.Rgba(color * 0.3f, 0.8f * fade));
        Ribbon(0.15f, Quads.Rgba(color, fade));
        Ribbon(0.06f, Quads.Rgba(1, 1, 0.96f, fade));

        void Ribbon(float wide, uint ink)
        {
            for (int i = 0; i < LinePieces; i++)
            {
                var (a, b) = Edge(i, wide * size);
                var (c, d) = Edge(i + 1, wide * size);
                quads.Quad(EffectSprite.Full, a, c, d, b, ink, ink);
            }
        }

        (Vector3, Vector3) Edge(int i, float wide)
        {
            const float CameraOffset = 0.9f; // Metres by which the line is nearer to the camera than the units.
            const float TipStart = 0.8f; // Share of the line's length after which it becomes thinner.
            float share = i / (float)LinePieces, s = float.Lerp(tail, head, share);
            float curve = 4 * s * (1 - s);
            float taper = share < TipStart ? share / TipStart : (1 - share) / (1 - TipStart);
            var at = from + way * s + bow * curve - new Vector3(0, 0, CameraOffset);
            var along = Vector3.Normalize(way + bow * (4 - 8 * s) + new Vector3(0.001f, 0, 0));
            var side = new Vector3(-along.Y, along.X, 0) * (wide * taper);
            return (at - side, at + side);
        }
    }
}
