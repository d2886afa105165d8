using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>
/// Paper prop with which a skill strikes, such as a boot that falls on its target. It arrives at the moment of the hit,
/// and disappears if the skill is interrupted before.
/// </summary>
public sealed class StrikingProp : Effect
{
    /// <summary>Ways of a prop to its target.</summary>
    public enum Path
    {
        /// <summary>Falls on each target and bounces off.</summary>
        Fall,

        /// <summary>Flies from the attacker to each target.</summary>
        Fly,

        /// <summary>Comes out of the ground under each target.</summary>
        Rise,

        /// <summary>One prop that runs past the attacker and through all targets.</summary>
        Charge,

        /// <summary>One long prop that stands up before the attacker and falls over towards the targets.</summary>
        Topple,

        /// <summary>Appears before each target. The hit breaks it into two halves.</summary>
        Break,

        /// <summary>Two props that close on the first target from both sides.</summary>
        Clap,
    }

    const float LeadSeconds = 0.45f; // Seconds from the start until the hit. SkillClips shows the prop so early.
    const float RestSeconds = 0.32f; // Seconds from the hit until the prop has disappeared.
    const int MostProps = 3; // Largest number of props at once. More would hide the fight.
    const float UsualHeight = 1.9f; // Height of a unit at which a prop has its normal size.

    SceneObject? attacker, target;
    ActorState attackerState;
    Vector3 start, lastFeet;
    float lastHeight = UsualHeight;
    int side = 1; // 1 if the target is to the right of the attacker, -1 to the left.

    public StrikingProp() => Length = LeadSeconds + RestSeconds;

    public Path Way { get; set; }

    public SceneObject? Thing { get; set; }

    /// <summary>Second half of a prop that breaks, or the second prop of two. Null for all others.</summary>
    public SceneObject? Other { get; set; }

    public float Size { get; set; } = 1;

    /// <summary>Number of turns that the prop makes on its way.</summary>
    public float Turns { get; set; }

    /// <summary>Colour of the trail and of the dust at the hit.</summary>
    public Color Color { get; set; } = new(250, 242, 224);

    /// <summary>Picture of which the trail consists.</summary>
    public EffectSprite Trail { get; set; } = EffectSprite.Puff;

    /// <summary>Largest number of props that a hit shows.</summary>
    int Most => Way == Path.Clap ? 1 : MostProps;

    /// <summary>Whether one prop goes through all targets.</summary>
    bool IsThrough => Way is Path.Charge or Path.Topple;

    /// <summary>Shows the prop of a unit's current skill on its way to the units that the skill reaches now.</summary>
    public static void Show(SceneObject template, SceneObject attacker)
    {
        if (!StageActorFxEventManager.ShowsEffects(attacker.Loop)) return;
        var prop = template.Get<StrikingProp>()!;
        var targets = attacker.Get<SoundHandler>()?.GetTargets() ?? [];
        BattleContext.Field.skillrangemanager.OrNull()?.FadeRange(attacker);
        if (prop.IsThrough || targets.Count == 0)
        {
            Send(template, attacker, FindFarthest(attacker, targets));
            return;
        }
        for (int i = 0; i < Math.Min(targets.Count, prop.Most); i++) Send(template, attacker, targets[i]);
    }

    public override void Draw(Quads quads)
    {
        const int TrailPieces = 5;
        const float TrailGap = 0.035f; // Seconds between two pieces of the trail.
        if (Thing != null && !Thing.Active) return;
        var color = Color.ToVector();
        float since = Age - LeadSeconds, size = SizeAtTarget();
        if (since < 0)
        {
            if (Way == Path.Fall) DrawShadow(quads, size);
            if (Way is Path.Topple or Path.Rise or Path.Break) return;
            for (int i = 1; i <= TrailPieces; i++)
            {
                float then = Age - i * TrailGap;
                if (then <= 0) break;
                float left = 1 - i / (TrailPieces + 1f);
                quads.Billboard(Trail, PoseAt(then, 1).At + new Vector3(0, 0.1f, 0.1f), size * 0.42f * left, i * 1.7f,
                    Quads.Rgba(color, left * 0.75f));
            }
            return;
        }
        float t = MathF.Min(1, since / RestSeconds), fade = Fade(t, 0.3f);
        var ground = FeetOf() + new Vector3(0, 0.15f, -0.3f);
        for (int i = 0; i < 8; i++)
        {
            var place = ground + OnCircle(i * MathF.Tau / 8 + Noise(i, Id % 31), size * (0.5f + 1.1f * EaseOut(t)),
                0.3f * t * Noise(i, 3));
            quads.Billboard(EffectSprite.Puff, place, size * 0.3f * (1.1f - t), i, Quads.Rgba(color, fade * 0.85f));
        }
    }

    /// <summary>Places the prop after the units have moved, because it follows their figures.</summary>
    protected override void OnLate()
    {
        if (Age >= Length || IsInterrupted()) SetVisible(false);
        else Place();
    }

    /// <summary>Creates the bones in advance, because this allocates memory.</summary>
    protected override void OnRehearse()
    {
        _ = Thing.OrNull()?.Get<Figure>()?.Bones.Length;
        _ = Other.OrNull()?.Get<Figure>()?.Bones.Length;
    }

    protected override void OnHide()
    {
        base.OnHide();
        attacker = target = null;
    }

    static void Send(SceneObject template, SceneObject attacker, SceneObject? target)
    {
        if (ObjectPool.Instance.doInstantiate(template, attacker.Transform.Position,
            Quaternion.Identity) is not { } copy)
        {
            return;
        }
        var prop = copy.Get<StrikingProp>()!;
        prop.Aim(attacker, target);
        EffectLayerManager.getInstance().setLayer(attacker, copy, EffectLayerManager.LAYER.default_effect);
        ObjectPool.Instance.doDestroy(copy, prop.Length);
    }

    static SceneObject? FindFarthest(SceneObject attacker, IReadOnlyList<SceneObject> targets)
    {
        SceneObject? farthest = null;
        float most = -1;
        for (int i = 0; i < targets.Count; i++)
        {
            float distance = Vector3.DistanceSquared(targets[i].Transform.Position, attacker.Transform.Position);
            if (distance > most) (farthest, most) = (targets[i], distance);
        }
        return farthest;
    }

    void Aim(SceneObject from, SceneObject? to)
    {
        const float WithoutTarget = 3; // Distance in metres at which a prop without a target arrives.
        (attacker, target) = (from, to);
        attackerState = from.Get<StageAnimationHandler>()?.NowActorState ?? default;
        start = from.Transform.Position;
        (lastFeet, lastHeight) = (start + from.Transform.Forward * WithoutTarget, UsualHeight);
        float aside = FeetOf().X - start.X;
        if (MathF.Abs(aside) < 0.1f) aside = from.Transform.Forward.X;
        side = aside < 0 ? -1 : 1;
        SetVisible(true);
        Place();
    }

    /// <summary>Whether the attacker has stopped before the hit.</summary>
    bool IsInterrupted() =>
        Age < LeadSeconds
        && (attacker == null || attacker.Get<StageAnimationHandler>()?.NowActorState != attackerState);

    void SetVisible(bool isVisible)
    {
        if (Thing != null) Thing.Active = isVisible;
        if (Other != null) Other.Active = isVisible;
    }

    /// <summary>Position at which the feet of the target are drawn. After its death, the last one.</summary>
    Vector3 FeetOf()
    {
        if (target is { Destroyed: false, ActiveInScene: true })
        {
            lastFeet = target.Transform.Position;
            if (target.Get<Figure>() is { } figure) lastFeet += figure.PoseOffset.Shift.OnGround().AtHeight(0);
            lastHeight = VisualSize.Of(target).Height;
        }
        return lastFeet;
    }

    /// <summary>Size of the prop, which is larger for large targets.</summary>
    float SizeAtTarget() => Size * Math.Clamp(lastHeight / UsualHeight, 0.85f, 1.8f);

    void Place()
    {
        PlaceThing(Thing, 1);
        PlaceThing(Other, -1);
    }

    void PlaceThing(SceneObject? thing, int half)
    {
        if (thing == null) return;
        var (at, roll, size) = PoseAt(Age, half);
        // Props are drawn as if they moved to the right. Seen from behind, they look to the left.
        bool looksLeft = Way == Path.Clap ? half < 0 : side < 0 && Way != Path.Break;
        thing.Transform.Position = at;
        thing.Transform.Rotation =
            Quaternion.CreateFromAxisAngle(Vector3.UnitZ, roll) * Angles.Yaw(looksLeft ? 0 : 180);
        // A prop that topples is as long as the way to its target.
        float full = Way == Path.Topple ? Size : SizeAtTarget();
        thing.Transform.LocalScale = new(MathF.Max(0.001f, size * full));
    }

    /// <summary>Returns place, angle in radians and relative size of the prop at an age.</summary>
    /// <param name="half">1 for the prop itself, -1 for the other one.</param>
    (Vector3 At, float Roll, float Size) PoseAt(float age, int half)
    {
        float t = Math.Clamp(age / LeadSeconds, 0, 1), rest = Math.Clamp((age - LeadSeconds) / RestSeconds, 0, 1);
        var feet = FeetOf();
        return Way switch
        {
            Path.Fall => Bounce(feet + new Vector3(-2 * side * (1 - t), lastHeight * 0.85f + 6 * (1 - t * t), -0.35f),
                t, rest),
            Path.Fly => Bounce(FlyTo(feet, t), t, rest),
            Path.Rise => (feet + new Vector3(0, 0, 0.4f), 0, Back((t - 0.7f) / 0.3f) * Fade(rest, 0.6f)),
            Path.Charge => Charge(feet, age, rest),
            Path.Topple => Topple(feet, t, rest),
            Path.Break => Break(feet, t, rest, half),
            _ => Clap(feet, t, rest, half),
        };
    }

    /// <summary>After the hit, the prop jumps off its target and disappears.</summary>
    (Vector3, float, float) Bounce(Vector3 at, float t, float rest)
    {
        float high = 2 * rest * (1 - rest);
        return (at + new Vector3(1.1f * side * rest, high, 0.6f * rest), -side * (Turns * MathF.Tau * t + 1.6f * rest),
            MathF.Min(1, t * 6) * Fade(rest, 0.25f));
    }

    Vector3 FlyTo(Vector3 feet, float t)
    {
        const float ArcShare = 0.12f; // Height of the flight's arc, as a share of the distance.
        var from = start + new Vector3(0.5f * side, 1.1f, -0.3f);
        var to = feet + new Vector3(0, lastHeight * 0.55f, -0.4f);
        float arc = 4 * t * (1 - t) * ArcShare * Vector3.Distance(from, to);
        return Vector3.Lerp(from, to, t) + new Vector3(0, arc, 0);
    }

    (Vector3, float, float) Charge(Vector3 feet, float age, float rest)
    {
        var from = start - new Vector3(1.5f * side, 0, 0);
        float passed = age / LeadSeconds; // Goes on beyond 1: it runs through its targets.
        float gallop = MathF.Abs(MathF.Sin(passed * 7));
        return (from + (feet - from) * passed + new Vector3(0, 0.22f * gallop, -0.3f), 0.1f * side * (gallop - 0.5f),
            MathF.Min(1, passed * 5) * Fade(rest, 0.5f));
    }

    (Vector3, float, float) Topple(Vector3 feet, float t, float rest)
    {
        const float Standing = 0.4f; // Share of the time after which the prop stands and begins to fall.
        const float LeanBack = 0.45f, Lying = 1.5f; // Angles in radians before and after the fall.
        const float LengthOfThing = 3; // Height in metres of the figures that are used for this path.
        float fall = Math.Clamp((t - Standing) / (1 - Standing), 0, 1);
        float size = MathF.Max(2, MathF.Abs(feet.X - start.X)) / LengthOfThing;
        return (Vector3.Lerp(start, feet, 0.1f) + new Vector3(0.3f * side, 0.1f, -0.4f),
            side * float.Lerp(LeanBack, -Lying, fall * fall * fall), size * EaseOut(t / Standing) * Fade(rest, 0.6f));
    }

    (Vector3, float, float) Break(Vector3 feet, float t, float rest, int half)
    {
        var at = feet + new Vector3(0, lastHeight * 0.55f, -0.7f);
        var apart = new Vector3(half * 1.5f * EaseOut(rest), 1.5f * rest - 2.5f * rest * rest, 0);
        return (at + apart, -half * 1.8f * rest, Back((t - 0.1f) / 0.4f) * Fade(rest, 0.55f));
    }

    (Vector3, float, float) Clap(Vector3 feet, float t, float rest, int half)
    {
        const float Widest = 2.6f, Nearest = 0.45f; // Distances of the props from the middle of the target.
        float far = float.Lerp(Widest, Nearest, t * t * t) + 0.5f * rest;
        return (feet + new Vector3(-half * far, lastHeight * 0.3f, -0.4f), 0, EaseOut(t * 3) * Fade(rest, 0.6f));
    }

    /// <summary>The shadow tells where the prop will fall.</summary>
    void DrawShadow(Quads quads, float size)
    {
        float near = Age / LeadSeconds, half = size * float.Lerp(0.4f, 0.9f, near);
        quads.Ground(EffectSprite.Soft, FeetOf() + new Vector3(0, 0.05f, 0), half, half * 0.6f, 0,
            Quads.Rgba(0.2f, 0.1f, 0.25f, 0.6f * near));
    }
}
