namespace Fablemarch.Battle;

/// <summary>
/// Values of one frame that decide how a unit is drawn: its size, its place, and its role in the picture.
/// </summary>
readonly record struct VisibleUnit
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

    public Figure Figure { get; }

    public ReactionPose? ReactionPose { get; }

    public VisualSize VisualSize { get; }

    /// <summary>Position without the offset to the side at which the unit is drawn.</summary>
    public Vector3 Place { get; init; }

    /// <summary>Position of the head if the whole unit must be visible. Otherwise the same as its place.</summary>
    public Vector3 Head { get; }

    public bool IsThing { get; }

    public bool IsOwn { get; }

    public bool IsSummoned { get; }

    public bool IsBoss { get; init; }

    public bool IsColossal { get; }

    /// <summary>Whether the unit may become transparent because it hides a hero.</summary>
    public bool Hides { get; }

    /// <summary>Whether this is a large enemy that has died and is still visible.</summary>
    public bool Falls { get; }

    /// <summary>Whether this is the hero of the last blow, see <see cref="CameraCloseUps.Striker"/>.</summary>
    public bool IsStriker { get; }

    /// <summary>
    /// Whether a close-up shows this unit: a boss that falls, speaks, or uses its skill for low health, or the hero who
    /// has defeated the boss.
    /// </summary>
    public bool IsOnView { get; init; }

    public bool IsFallingHero { get; }

    /// <summary>Whether this is the body of the last boss, see <see cref="BattleEnding.BodyOnView"/>.</summary>
    public bool IsLastBody { get; init; }

    /// <summary>Whether the camera shows the fall of this unit.</summary>
    public bool IsWatched { get; }

    /// <summary>
    /// Whether the unit is left out of the present picture, see <see cref="CameraCloseUps.LeavesOut"/>.
    /// </summary>
    public bool IsLeftOut { get; }

    public VisibleUnit(SceneObject unit, Figure figure)
    {
        Figure = figure;
        ReactionPose = unit.Get<ReactionPose>();
        VisualSize = VisualSize.Of(unit);
        Place = unit.Transform.Position;
        if (ReactionPose != null)
            Place += ReactionPose.Offset + ReactionPose.Lag - new Vector3(ReactionPose.SideOffset, 0, 0);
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
        IsColossal = status.getUnit().kind == Unit.KIND.SUPERMONSTER && !status.isDie();
        IsBoss = unit.Get<HeroStateManager>() is { HasBossBar: true };
        IsStriker = BattleContext.Camera.CloseUps.Striker == unit;
        IsOnView = Falls || IsStriker || IsBoss && !status.isDie() && BattleContext.Camera.CloseUps.IsBossOnView;
        bool isSeenWhole = Falls || IsFallingHero || IsStriker || IsBoss;
        Head = isSeenWhole && unit.Get<ActorNode>()?.GetTransformFromNode(ActorNode.Type.ModelHead) is { } head
            ? head.Position
            : Place;
    }

    public float Girth => MathF.Min(VisualSize.Girth, Broadest) + (IsBoss ? ForBosses : 0);

    public float Aside => ReactionPose == null ? 0 : ReactionPose.SideOffset;
}
