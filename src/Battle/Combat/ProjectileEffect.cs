namespace Fablemarch.Battle;

/// <summary>Draws a missile and its tail at the position of its object.</summary>
public sealed class ProjectileEffect : Effect
{
    bool isStarted;

    public ProjectileEffect() => Length = 0;

    public Color Color { get; set; } = new(255, 92, 128);

    public float Size { get; set; } = 0.22f;

    /// <summary>Shape of the missile. A ball of light by default.</summary>
    public ProjectileShape Kind { get; set; }

    /// <summary>Paper figure that flies instead of a drawn shape. Null for none.</summary>
    public SceneObject? Thing { get; set; }

    /// <summary>Number of turns per second of the paper figure.</summary>
    public float Spin { get; set; }

    /// <summary>Whether the missile leaves smoke behind instead of a trail of light.</summary>
    public bool HasSmoke { get; set; }

    /// <summary>
    /// Place from which the missile seems to come, seen from the attacker's chest: metres ahead and upwards. A gun may
    /// stand beside the attacker.
    /// </summary>
    public Vector2 Muzzle { get; set; }

    /// <summary>Effect that is shown where the missile starts. Null for none.</summary>
    public SceneObject? StartEffect { get; set; }

    public override void Draw(Quads quads)
    {
        const float TailLength = 1.3f; // Largest length of the trail behind the missile, in world units.
        const int TailPieces = 6; // Number of pieces of which the trail is drawn. Each is fainter than the one before.
        var (flight, color) = (Object.Get<FxThrow>(), Color.ToVector());
        if (flight != null && !flight.IsSeen) return;
        var at = flight != null ? Seen(flight) : Transform.Position;
        var come = flight != null ? at - StartOf(flight) : Vector3.Zero;
        var back = come == Vector3.Zero
            ? Vector3.Zero
            : -Vector3.Normalize(come) * MathF.Min(TailLength, come.Length());
        var end = Kind == ProjectileShape.Arrow ? at + back * 0.7f : at; // The tail begins behind the feathers.
        if (HasSmoke) DrawSmoke(quads, at, at - come);
        for (int i = 0; i < TailPieces && back != Vector3.Zero && !HasSmoke; i++)
        {
            float from = i / (float)TailPieces, to = (i + 1f) / TailPieces;
            uint near = Quads.Rgba(color, (1 - from) * 0.85f, 0.4f), far = Quads.Rgba(color, (1 - to) * 0.85f, 0.4f);
            quads.Line(EffectSprite.Full, end + back * from, end + back * to, Size * 0.5f * (1 - from), near, far);
        }
        if (Thing == null) DrawHead(quads, at, back == Vector3.Zero ? Vector3.UnitX : Vector3.Normalize(-back), color);
    }

    protected override void OnShow()
    {
        base.OnShow();
        // Hidden until its first position is set. Otherwise, it would appear for a frame at the end of its last flight.
        if (Thing != null) Thing.Active = false;
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        var flight = Object.Get<FxThrow>();
        if (flight != null && !isStarted) ShowStart(flight);
        if (Thing == null) return;
        Thing.Active = flight == null || flight.IsSeen;
        var at = flight != null ? Seen(flight) : Transform.Position;
        bool looksLeft = flight != null && at.X < flight.startPos.X;
        float roll = (looksLeft ? 1 : -1) * Spin * MathF.Tau * Age;
        // In front of the units, because most of these figures are larger than the drawn shapes.
        Thing.Transform.Position = at - new Vector3(0, 0, 0.4f);
        // Props are drawn as if they moved to the right. Seen from behind, they look to the left.
        Thing.Transform.Rotation =
            Quaternion.CreateFromAxisAngle(Vector3.UnitZ, roll) * Angles.Yaw(looksLeft ? 0 : 180);
    }

    protected override void OnHide()
    {
        base.OnHide();
        isStarted = false;
    }

    /// <summary>Creates the bones in advance, because this allocates memory.</summary>
    protected override void OnRehearse() => _ = Thing.OrNull()?.Get<Figure>()?.Bones.Length;

    void DrawSmoke(Quads quads, Vector3 at, Vector3 start)
    {
        const float PuffDistance = 0.45f; // Metres between two puffs.
        const float SmokeLength = 4; // Metres behind the missile at which its smoke has disappeared.
        var way = at - start;
        float far = way.Length();
        for (float behind = 0.4f; behind < MathF.Min(far, SmokeLength); behind += PuffDistance)
        {
            float left = 1 - behind / SmokeLength;
            quads.Billboard(EffectSprite.Puff, at - way * (behind / far), Size * (1.6f - 0.9f * left), behind * 5,
                Quads.Rgba(0.95f, 0.93f, 0.9f, left * 0.85f));
        }
    }

    /// <summary>Shows the effect at the place from which the missile is shot.</summary>
    void ShowStart(FxThrow flight)
    {
        isStarted = true;
        if (StartEffect == null || !flight.IsSeen) return;
        var ahead = flight.Transform.Forward;
        if (flight.target != null) ahead = flight.target.Transform.Position - flight.startPos;
        if (ObjectPool.Instance.doInstantiate(StartEffect, StartOf(flight), Angles.Facing(ahead)) is not { } effect)
            return;
        effect.SetLayerBelow(Object.Layer);
        ObjectPool.Instance.doDestroy(effect, StartEffect.Get<FxEffect>()!._totalTime);
    }

    void DrawHead(Quads quads, Vector3 at, Vector3 way, Vector3 color)
    {
        uint ink = Quads.Rgba(color * 0.3f, 1), light = Quads.Rgba(EffectMath.Lighten(color, 0.5f), 1, 0.3f);
        float turn = Age * 16;
        switch (Kind)
        {
            case ProjectileShape.Arrow:
                uint wood = Quads.Rgba(0.48f, 0.3f, 0.2f, 1), feather = Quads.Rgba(0.98f, 0.95f, 0.88f, 1),
                    steel = Quads.Rgba(0.86f, 0.9f, 0.96f, 1);
                var side = new Vector3(-way.Y, way.X, 0) * 0.11f;
                quads.Line(EffectSprite.Full, at - way * 0.95f, at, 0.045f, ink, ink);
                quads.Line(EffectSprite.Full, at - way * 0.93f, at, 0.026f, wood, wood);
                for (int i = 0; i < 3; i++) // Feathers slant back from the shaft on both sides.
                {
                    Vector3 root = at - way * (0.68f + i * 0.09f), tip = at - way * (0.8f + i * 0.09f);
                    quads.Line(EffectSprite.Full, root, tip - side, 0.045f, feather, feather);
                    quads.Line(EffectSprite.Full, root, tip + side, 0.045f, feather, feather);
                }
                quads.Line(EffectSprite.Shard, at - way * 0.05f, at + way * 0.22f, 0.1f, steel, steel);
                break;
            case ProjectileShape.Ball:
                quads.Billboard(EffectSprite.Dot, at, Size * 1.25f, 0, Quads.Rgba(0.16f, 0.1f, 0.2f, 1));
                quads.Billboard(EffectSprite.Dot, at, Size, 0, Quads.Rgba(0.4f, 0.36f, 0.48f, 1));
                quads.Billboard(EffectSprite.Dot, at + new Vector3(-0.3f, 0.35f, -0.02f) * Size, Size * 0.35f, 0,
                    light);
                break;
            case ProjectileShape.Blade:
                quads.Billboard(EffectSprite.Slash, at, Size * 2.3f, turn, ink);
                quads.Billboard(EffectSprite.Slash, at, Size * 2, turn, light);
                break;
            case ProjectileShape.Lump:
                quads.Billboard(EffectSprite.Dot, at, Size * 1.5f, 0, ink);
                quads.Billboard(EffectSprite.Dot, at, Size * 1.25f, 0, Quads.Rgba(color * 0.75f, 1));
                quads.Billboard(EffectSprite.Dot, at + new Vector3(-0.3f, 0.4f, -0.02f) * Size, Size * 0.35f, 0, light);
                break;
            case ProjectileShape.Thing or ProjectileShape.Scrap:
                var shape = Kind == ProjectileShape.Thing ? EffectSprite.Page : EffectSprite.Shard;
                quads.Billboard(shape, at, Size * 1.8f, turn, ink, EffectMath.Flip(turn * 0.6f));
                quads.Billboard(shape, at, Size * 1.45f, turn, light, EffectMath.Flip(turn * 0.6f));
                break;
            case ProjectileShape.Thunder:
                uint glow = Quads.Rgba(color, 1, 0.4f);
                for (int i = 0; i < 5; i++)
                    quads.Line(EffectSprite.Full, Bend(i), Bend(i + 1), Size * 0.5f * (1 - i / 6f), light, glow);
                goto default;
            default:
                quads.Billboard(EffectSprite.Burst, at, Size * 1.2f, Age * 20, ink);
                quads.Billboard(EffectSprite.Burst, at, Size * 0.95f, Age * 20, Quads.Rgba(color, 1));
                quads.Billboard(EffectSprite.Dot, at, Size * 0.5f, 0, Quads.Rgba(1, 1, 0.96f, 1));
                break;
        }

        Vector3 Bend(int i)
        {
            float above = i == 0 ? 0 : (i + (int)(Age * 24)) % 2 * 0.4f - 0.2f;
            return at - way * (i * 0.3f) + new Vector3(0, above, 0);
        }
    }

    /// <summary>
    /// Position at which the missile is drawn: it moves towards the target's feet, but is shown flying towards the
    /// chest.
    /// </summary>
    Vector3 Seen(FxThrow flight)
    {
        var (at, start) = (flight.DrawnPlace, flight.startPos);
        var from = StartOf(flight);
        if (flight.target == null || flight.target.Get<Figure>() is not { Model: { } model } figure)
            return at with { Y = from.Y } + MatchSpacing.FindOffset(at);
        var end = flight.target.Transform.Position;
        float way = Vector3.Distance(start with { Y = 0 }, end with { Y = 0 }),
            come = Vector3.Distance(start with { Y = 0 }, at with { Y = 0 });
        float aim = model.HasBone("chest") ? figure.At("chest").Y : end.Y + model.Height * figure.Size / 2;
        end += MatchSpacing.FindOffset(end);
        return Vector3.Lerp(from, end with { Y = aim }, way > 0 ? MathF.Min(1, come / way) : 1);
    }

    /// <summary>Returns the place from which the missile seems to come.</summary>
    Vector3 StartOf(FxThrow flight)
    {
        if (Muzzle == Vector2.Zero || flight.target == null) return flight.startPos;
        float side = flight.target.Transform.Position.X < flight.startPos.X ? -1 : 1;
        return flight.startPos + new Vector3(side * Muzzle.X, Muzzle.Y, 0);
    }
}

/// <summary>Shapes of missiles.</summary>
public enum ProjectileShape { Light, Thing, Blade, Lump, Arrow, Thunder, Scrap, Ball }
