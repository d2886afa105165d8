using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>
/// Effect of the blow or shot that has defeated a boss or the last hero: the way of the shot, and the hit. The hit
/// stays until the slow motion is nearly over.
/// </summary>
public sealed class LastShotEffect : Effect
{
    Vector3? hit; // Where the weapon has touched the target.

    public LastShotEffect() => (Length, Real) = (1.25f, true);

    /// <summary>Whether the effect shows the way of a shot.</summary>
    public bool IsShot { get; set; } = true;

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
        const float Narrow = 0.05f, Broad = 0.2f; // Half widths of the way at the hero and at the target.
        const float Flight = 0.4f; // Share of the time after which the whole way has disappeared.
        const float StarSize = 0.52f; // Size of the hit on a large boss.
        const float LargeBoss = 4, Smallest = 0.45f; // Height of a large boss, and share of StarSize for small units.
        // Share of the distance to the camera at which the effect is drawn smaller, so that nothing hides it.
        const float Nearness = 0.5f;
        // Distance of the hit from the middle of the target towards the hero, as a share of the target's half width.
        const float Depth = 0.4f;
        // Share of its size to which the star shrinks, so that it doesn't hide the weapon or a face.
        const float Rest = 0.5f;
        const float Flash = 0.15f, Shrinking = 0.2f; // Shares of the time before it shrinks, and in which it does.
        // Largest value of this distance, as a share of the distance between both units.
        const float LargestDepth = 0.25f;
        (float t, var color) = (Progress, Color.ToVector());
        Vector3 from = From.OrNull() is { } hero ? FindHand(hero) : Transform.Position,
            to = Target.OrNull() is { } target ? MiddleOf(target) : from + Transform.Forward * 3;
        float size = StarSize;
        if (Target.OrNull() is { } struck)
        {
            var body = VisualSize.Of(struck.Object);
            if (IsShot || From.OrNull() is not { } striker)
                to += (from - to) * MathF.Min(LargestDepth, Depth * body.Girth / Vector3.Distance(from, to));
            else
            {
                // The striker may still be on the way.
                var half = new Vector3(body.Girth, body.Height / 2, float.MaxValue);
                if (LastBlow.IsStriking(striker.Object) || hit == null)
                    hit = Vector3.Clamp(LastBlow.FindTip(striker, struck), to - half, to + half);
                to = hit.Value;
            }
            size *= Math.Clamp(body.Height / LargeBoss, Smallest, 1);
        }
        float scale = 1;
        if (BattleContext.IsOpen && BattleContext.Camera.getMainCamera() is { } camera)
        {
            scale = Nearness;
            (from, to) = (Vector3.Lerp(camera.Transform.Position, from, scale),
                Vector3.Lerp(camera.Transform.Position, to, scale));
        }
        float head = EaseOut(t * 12 + 0.4f), left = Fade(t, 0.8f);
        if (IsShot && t < Flight)
        {
            Vector3 start = Vector3.Lerp(from, to, MathF.Pow(t / Flight, 2)), end = Vector3.Lerp(from, to, head);
            Way(start, end, 1.5f, Quads.Rgba(color * 0.3f, 1));
            Way(start, end, 1, Quads.Rgba(color, 1));
            Way(start, end, 0.4f, Quads.Rgba(1, 1, 0.96f, 1));
        }
        if (head < 1) return;
        float turn = Noise(Id % 89) * 3 + t;
        size *= scale * float.Lerp(1, Rest, Math.Clamp((t - Flash) / Shrinking, 0, 1)) * (1 + 0.1f * MathF.Sin(t * 30));
        quads.Billboard(EffectSprite.Burst, to, size * 1.3f, turn, Quads.Rgba(color * 0.3f, left));
        quads.Billboard(EffectSprite.Burst, to, size * 1.12f, turn, Quads.Rgba(color, left));
        quads.Billboard(EffectSprite.Burst, to, size * 0.7f, turn + 0.3f, Quads.Rgba(1, 1, 0.96f, left));
        quads.Billboard(EffectSprite.Ring, to, size * (1.2f + 1.2f * EaseOut(t)), 0, Quads.Rgba(color, 0.8f * (1 - t)));

        // A wedge that becomes broader towards the target.
        void Way(Vector3 start, Vector3 end, float wide, uint ink)
        {
            var side = Vector3.Normalize(new Vector3(start.Y - end.Y, end.X - start.X + 1e-4f, 0)) * (wide * scale);
            quads.Quad(EffectSprite.Full, start - side * Narrow, end - side * Broad, end + side * Broad,
                start + side * Narrow, ink, ink);
        }
    }

    /// <summary>Returns the position of the hand nearer to the target, which holds the weapon.</summary>
    Vector3 FindHand(Figure unit)
    {
        if (unit.Model?.HasBone("heldL") != true || Target.OrNull() is not { } target) return MiddleOf(unit);
        Vector3 left = unit.At("heldL"), right = unit.At("heldR"), goal = target.Transform.Position;
        return Vector3.Distance(left, goal) < Vector3.Distance(right, goal) ? left : right;
    }

    /// <summary>Returns the middle of a unit's body at the place where it is drawn.</summary>
    internal static Vector3 MiddleOf(Figure unit) => unit.Model?.HasBone("chest") == true ? unit.At("chest")
        : unit.Transform.Position + unit.PoseOffset.Shift + new Vector3(0, VisualSize.Of(unit.Object).Height / 2, 0);
}
