using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>
/// Effect of the blow or shot that has defeated a boss or the last hero: the way of the shot, and the hit. The hit
/// stays until the slow motion is nearly over.
/// </summary>
public sealed class LastShotEffect : Effect
{
    Vector3? hit; // Where the weapon has touched the target. Null for a shot, and if the striker holds no pose.

    public LastShotEffect() => (Length, Real) = (1.25f, true);

    /// <summary>Whether the effect shows the way of a shot.</summary>
    public bool IsShot { get; set; } = true;

    /// <summary>Factor for the size of the hit.</summary>
    public float Force { get; set; } = 1;

    /// <summary>Colour of the team of the unit that has shot.</summary>
    public Color Color { get; set; } = new(31, 159, 224);

    /// <summary>The unit that has shot. The effect begins at the position of its object without one.</summary>
    [NotCopied]
    public Figure? From { get; set; }

    /// <summary>The unit that was hit. The shot goes straight ahead without one.</summary>
    [NotCopied]
    public Figure? Target { get; set; }

    public override void Draw(Quads quads)
    {
        const float StarSize = 0.52f; // Size of the hit on a large boss.
        const float LargeBoss = 4, Smallest = 0.45f; // Height of a large boss, and share of StarSize for small units.
        // Share of the distance to the camera at which the effect is drawn smaller, so that nothing hides it.
        const float Nearness = 0.5f;
        const float Flight = 0.4f; // Share of the time after which the whole way of the shot has disappeared.
        var from = From.OrNull() is { } hero ? FindHand(hero) : Transform.Position;
        var to = from + Transform.Forward * 3;
        float size = StarSize * Force;
        if (Target.OrNull() is { } struck)
        {
            to = UpdateHit(from, struck);
            size *= Math.Clamp(VisualSize.Of(struck.Object).Height / LargeBoss, Smallest, 1);
        }
        float scale = 1;
        if (BattleContext.IsOpen && BattleContext.Camera.getMainCamera() is { } camera)
        {
            scale = Nearness;
            from = Vector3.Lerp(camera.Transform.Position, from, scale);
            to = Vector3.Lerp(camera.Transform.Position, to, scale);
        }
        float head = EaseOut(Progress * 12 + 0.4f), tail = MathF.Pow(Progress / Flight, 2);
        if (IsShot && Progress < Flight)
            DrawWay(quads, Vector3.Lerp(from, to, tail), Vector3.Lerp(from, to, head), scale);
        if (head >= 1) DrawStar(quads, to, size * scale);
    }

    /// <summary>Returns the place at which the blow or shot touches the target.</summary>
    Vector3 UpdateHit(Vector3 from, Figure struck)
    {
        // Distance of the hit from the middle of the target towards the hero, as a share of the target's half width.
        const float Depth = 0.4f;
        // Largest value of this distance, as a share of the distance between both units.
        const float LargestDepth = 0.25f;
        var middle = MiddleOf(struck);
        var body = VisualSize.Of(struck.Object);
        if (!IsShot && From.OrNull() is { } striker && LastBlow.IsStriking(striker.Object))
        {
            var half = new Vector3(body.Girth, body.Height / 2, float.MaxValue);
            hit = Vector3.Clamp(LastBlow.FindTip(striker, struck), middle - half, middle + half);
        }
        if (hit is { } touched) return touched;
        float depth = Depth * body.Girth / Vector3.Distance(from, middle);
        return middle + (from - middle) * MathF.Min(LargestDepth, depth);
    }

    /// <summary>Draws a wedge that becomes broader towards the target.</summary>
    void DrawWay(Quads quads, Vector3 start, Vector3 end, float scale)
    {
        const float Narrow = 0.05f, Broad = 0.2f; // Half widths at the hero and at the target.
        var side = Vector3.Normalize(new Vector3(start.Y - end.Y, end.X - start.X + 1e-4f, 0));
        var color = Color.ToVector();
        Wedge(1.5f, Quads.Rgba(color * 0.3f, 1));
        Wedge(1, Quads.Rgba(color, 1));
        Wedge(0.4f, Quads.Rgba(1, 1, 0.96f, 1));

        void Wedge(float wide, uint ink)
        {
            Vector3 narrow = side * (wide * scale) * Narrow, broad = side * (wide * scale) * Broad;
            quads.Quad(EffectSprite.Full, start - narrow, end - broad, end + broad, start + narrow, ink, ink);
        }
    }

    void DrawStar(Quads quads, Vector3 at, float size)
    {
        // Share of its size to which the star shrinks, so that it doesn't hide the weapon or a face.
        const float Rest = 0.5f;
        const float Flash = 0.15f, Shrinking = 0.2f; // Shares of the time before it shrinks, and in which it does.
        var color = Color.ToVector();
        float t = Progress, left = Fade(t, 0.8f), turn = Noise(Id % 89) * 3 + t;
        float shrunk = Math.Clamp((t - Flash) / Shrinking, 0, 1);
        size *= float.Lerp(1, Rest, shrunk) * (1 + 0.1f * MathF.Sin(t * 30));
        quads.Billboard(EffectSprite.Burst, at, size * 1.3f, turn, Quads.Rgba(color * 0.3f, left));
        quads.Billboard(EffectSprite.Burst, at, size * 1.12f, turn, Quads.Rgba(color, left));
        quads.Billboard(EffectSprite.Burst, at, size * 0.7f, turn + 0.3f, Quads.Rgba(1, 1, 0.96f, left));
        quads.Billboard(EffectSprite.Ring, at, size * (1.2f + 1.2f * EaseOut(t)), 0, Quads.Rgba(color, 0.8f * (1 - t)));
    }

    /// <summary>Returns the position of the hand nearer to the target, which holds the weapon.</summary>
    Vector3 FindHand(Figure unit)
    {
        if (unit.Model?.HasBone("heldL") != true || Target.OrNull() is not { } target) return MiddleOf(unit);
        Vector3 left = unit.At("heldL"), right = unit.At("heldR"), goal = target.Transform.Position;
        return Vector3.Distance(left, goal) < Vector3.Distance(right, goal) ? left : right;
    }

    /// <summary>Returns the middle of a unit's body at the place where it is drawn.</summary>
    internal static Vector3 MiddleOf(Figure unit)
    {
        if (unit.Model?.HasBone("chest") == true) return unit.At("chest");
        var feet = unit.Transform.Position + unit.PoseOffset.Shift;
        return feet + new Vector3(0, VisualSize.Of(unit.Object).Height / 2, 0);
    }
}
