namespace Fablemarch.Battle;

/// <summary>
/// Values of one frame that decide how a unit is drawn: its size, its place, and its role in the picture.
/// </summary>
readonly record struct VisibleUnit(Figure Figure, ReactionPose? ReactionPose, VisualSize VisualSize, Vector3 Place,
    bool IsThing, bool IsOwn, bool IsSummoned, bool IsBoss, bool IsColossal, bool Hides, bool Falls, bool IsStriker,
    bool IsOnView, bool IsFallingHero, Vector3 Head)
{
    /// <summary>
    /// Height from which enemies can hide a hero from the camera, and up to which bosses are drawn nearer to the
    /// camera.
    /// </summary>
    public const float Tall = 2.6f;

    /// <summary>Width of a unit's body without wings and tail, as a share of its whole width.</summary>
    public const float Solid = 0.75f;

    /// <summary>Largest half width of a body that counts for the distance between two units.</summary>
    const float Broadest = 0.9f;

    /// <summary>Addition to the half width of a boss, so that other units keep more distance from it.</summary>
    const float ForBosses = 0.4f;

    /// <summary>Whether this is the body of the last boss, see <see cref="BattleEnding.BodyOnView"/>.</summary>
    public bool IsLastBody { get; init; }

    /// <summary>Whether the camera shows the fall of this unit.</summary>
    public bool IsWatched { get; }

    /// <summary>
    /// Whether the unit is left out of the present picture, see <see cref="CameraCloseUps.LeavesOut"/>.
    /// </summary>
    public bool IsLeftOut { get; }

    public VisibleUnit(SceneObject unit, Figure figure)
        : this(figure, unit.Get<ReactionPose>(), VisualSize.Of(unit), unit.Transform.Position,
            false, false, false, false, false, false, false, false, false, false, default)
    {
        var status = unit.Get<StageUnitStatus>()!;
        IsThing = Unit.isObject(status.getUnit().kind);
        IsOwn = !IsThing && unit.Get<StageAIHandler>()!.IsBlueTeam();
        IsSummoned = IsOwn && unit.Get<StageAIHandler>()!.isBlueSummon;
        Hides = IsThing || !IsOwn && VisualSize.Height > Tall && !status.isDie(); // Bosses that fall must stay visible.
        IsWatched = BattleContext.Camera.CloseUps.Fallen == unit;
        IsLeftOut = BattleContext.Camera.CloseUps.LeavesOut(unit);
        bool isLarge = status.getUnit().kind is Unit.KIND.BOSS or Unit.KIND.MIDDLEBOSS or Unit.KIND.SUPERMONSTER;
        Falls = !IsOwn && status.isDie() && figure.Material.Burn < 0.5f && (IsWatched || isLarge);
        IsFallingHero = IsOwn && CloseUp.IsFallingHero(unit);
        if (ReactionPose != null) Place += new Vector3(0, 0, ReactionPose.DepthOffset);
        IsColossal = status.getUnit().kind == Unit.KIND.SUPERMONSTER && !status.isDie();
        IsBoss = unit.Get<HeroStateManager>() is { HasBossBar: true };
        IsStriker = BattleContext.Camera.CloseUps.Striker == unit;
        // The spectator looks at a boss that falls, speaks, or uses its skill for low health, and at the hero who has
        // defeated it.
        IsOnView = Falls || IsStriker || IsBoss && !status.isDie() && BattleContext.Camera.CloseUps.IsBossOnView;
        bool isSeenWhole = Falls || IsFallingHero || IsStriker || IsBoss;
        Head = isSeenWhole && unit.Get<ActorNode>()?.GetTransformFromNode(ActorNode.Type.ModelHead) is { } head
            ? head.Position
            : Place;
    }

    public float Girth => MathF.Min(VisualSize.Girth, Broadest) + (IsBoss ? ForBosses : 0);

    public float Aside => ReactionPose == null ? 0 : ReactionPose.SideOffset;
}
