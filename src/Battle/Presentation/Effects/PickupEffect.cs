using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>
/// Effect of a <see cref="Pickup"/>'s content that flies to a unit with a trail of light and opens above the unit.
/// </summary>
public sealed class PickupEffect : Effect
{
    const float ArrivalShare = 0.5f; // Share of the effect's time after which the thing reaches the chest of the unit.
    const float CurveHeight = 1.6f; // Height of the curve on which the thing flies, in metres.
    const float ThingSize = 0.34f; // Size in metres of the thing that flies to the unit.
    const float DistanceWithoutTarget = 2; // Metres that the thing flies straight ahead if there is no unit.
    const int TrailDots = 9; // Number of dots behind the thing.

    public PickupEffect() => Length = 1;

    public EffectSprite What { get; set; } = EffectSprite.Plus;

    public Color Color { get; set; } = new(255, 217, 128);

    /// <summary>Unit to which the content flies. Null to fly straight ahead.</summary>
    [NotCopied]
    public SceneObject? Target { get; set; }

    public override void Draw(Quads quads)
    {
        var chest = Target is { Destroyed: false, ActiveInScene: true }
            ? Target.Get<ActorNode>()?.GetTransformFromNode(ActorNode.Type.ModelChest)
            : null;
        var (from, color) = (Transform.Position, Color.ToVector());
        var to = chest != null ? chest.Position : from + Transform.Forward * DistanceWithoutTarget;
        float flown = Progress / ArrivalShare;
        for (int i = TrailDots - 1; i > 0; i--)
        {
            float s = flown - i * 0.045f, size = ThingSize * 0.55f * (1 - i / (float)TrailDots);
            if (s is > 0 and < 1)
                quads.Billboard(EffectSprite.Dot, On(s), size, 0, Quads.Rgba(Lighten(color, 0.4f), 0.8f));
        }
        if (flown < 1)
        {
            Show(On(flown), ThingSize, 0.5f * MathF.Sin(flown * 9));
            return;
        }
        float open = (Progress - ArrivalShare) / (1 - ArrivalShare), fade = Fade(open, 0.4f);
        float wide = ThingSize * (1.2f + 3.2f * EaseOut(open * 1.6f));
        quads.Billboard(EffectSprite.Ring, to - new Vector3(0, 0, 0.5f), wide, 0, Quads.Rgba(color, fade));
        for (int i = 0; i < 6; i++)
        {
            float a = i * MathF.Tau / 6 + 0.5f;
            var way = new Vector3(MathF.Cos(a), MathF.Sin(a), 0);
            Show(to + way * wide * 0.9f, ThingSize * 0.55f * fade, a);
        }

        Vector3 On(float share)
        {
            var straight = Vector3.Lerp(from, to, share * share * (3 - 2 * share));
            return straight + new Vector3(0, CurveHeight * 4 * share * (1 - share), -0.3f);
        }

        void Show(Vector3 at, float size, float lean)
        {
            quads.Billboard(What, at - new Vector3(0, 0, 0.5f), size + 0.05f, lean, Quads.Rgba(color * 0.3f, 1));
            quads.Billboard(What, at - new Vector3(0, 0, 0.52f), size, lean, Quads.Rgba(Lighten(color, 0.25f), 1));
        }
    }
}
