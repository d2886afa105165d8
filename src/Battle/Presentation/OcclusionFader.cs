namespace Fablemarch.Battle;

/// <summary>
/// Makes large units transparent that hide heroes or a boss. Also collects the visible units of each frame for
/// <see cref="UnitOutlines"/>, <see cref="DrawingOrder"/> and <see cref="UnitSpacing"/>. The battle itself isn't
/// changed.
/// </summary>
public sealed class OcclusionFader : Component
{
    // Opacity of a unit that hides another one, and that of a boss, who must not seem to have left, or of an object to
    // which heroes can be sent.
    const float HidingOpacity = 0.32f, HidingBossOpacity = 0.55f, HidingUsableOpacity = 0.3f;

    /// <summary>Part of a hero's height from which he must be visible behind an object of the field.</summary>
    const float AboveThing = 0.3f;

    // Largest change of the opacity per real second, also for objects to which heroes can be sent, and for units that
    // are left out of a picture.
    const float FadeSpeed = 4, UsableFadeSpeed = 1.5f, LeavingSpeed = 10;

    /// <summary>Colour of the outline of the player's units.</summary>
    public Color OwnInk { get; set; }

    /// <summary>
    /// Colour of the outline of a hero who falls. It stands out from pale ground and from the dark outlines of others.
    /// </summary>
    public Color FallingInk { get; set; }

    /// <summary>Colour of the outline of enemies.</summary>
    public Color FoeInk { get; set; }

    readonly List<SceneObject> units = new(64);
    readonly List<VisibleUnit> visibleUnits = new(64);
    readonly List<Figure> hiding = new(8), thin = new(8);
    readonly UnitSpacing spacing;
    Figure? measured;
    (Vector3 Low, Vector3 High) lying;
    Vector3 measuredAt; // Position of the last boss in the previous frame.

    public OcclusionFader() => spacing = new(visibleUnits);

    /// <summary>
    /// Box in which the last boss lies or will lie after its fall, while it must not be covered. Null if there is none.
    /// </summary>
    internal (Vector3 Low, Vector3 High)? LyingBoss => measured.OrNull() == null ? null : lying;

    /// <summary>Whether a hero of any team falls now, or the camera shows the fall of another unit.</summary>
    internal bool IsAnyoneFalling { get; private set; }

    protected override void OnLate()
    {
        // PERF: without a window, nothing needs to be visible.
        if (!Loop.View.HasWindow || !BattleContext.IsOpen || BattleContext.Camera.getMainCamera() is not { } camera)
            return;
        var ending = BattleContext.Controller?.Ending;
        var body = ending?.BodyOnView;
        UpdateLyingBoss(body);
        CollectVisibleUnits(body);
        if (body != null && !BattleContext.Camera.CloseUps.IsWatchingFall) DrawingOrder.ShowLastEnemy(visibleUnits);
        new UnitOutlines(OwnInk, FallingInk, FoeInk).Draw(visibleUnits);
        DrawingOrder.Choose(visibleUnits, Object.Get<BattleLabelLayout>()!);
        if (ending is { HaveGathered: true }) DrawingOrder.DrawFromRightToLeft(visibleUnits, camera.Transform.Forward);
        LookThrough(camera.Transform);
        spacing.Part(lying, camera.Transform);
    }

    /// <summary>Measures the box in which the last boss lies, or moves the box with the body.</summary>
    void UpdateLyingBoss(Figure? body)
    {
        var place = body == null ? default : body.Transform.Position;
        if (body == measured) lying = (lying.Low + place - measuredAt, lying.High + place - measuredAt);
        else lying = body == null ? default : VictoryPlaces.MeasureLying(body);
        (measured, measuredAt) = (body, place);
    }

    void CollectVisibleUnits(Figure? body)
    {
        units.Clear();
        visibleUnits.Clear();
        IsAnyoneFalling = false;
        var everybody = Object.Get<StageUnitController>()!;
        everybody.getAll(isIncludeSummon: true, units);
        units.AddRange(everybody.others);
        // A dead unit soon leaves the lists.
        AddBody(body.OrNull()?.Object);
        AddBody(BattleContext.Controller?.Ending.LesserBoss);
        foreach (var unit in units)
        {
            if (unit is not { Destroyed: false, ActiveInScene: true } || unit.Get<Figure>() is not { } figure) continue;
            var one = new VisibleUnit(unit, figure) { IsLastBody = figure == body };
            visibleUnits.Add(one);
            IsAnyoneFalling |= one.IsWatched || CloseUp.IsFallingHero(unit);
        }
    }

    void AddBody(SceneObject? body)
    {
        if (body != null && body.Get<StageUnitStatus>() != null && !units.Contains(body)) units.Add(body);
    }

    /// <summary>
    /// Makes units transparent that hide a hero or a boss on view from the camera, and all other units opaque again.
    /// Heroes always stay opaque, because two faces would be seen through each other: they are drawn aside instead.
    /// Creatures that they have summoned become transparent in front of a boss on view.
    /// </summary>
    void LookThrough(Transform eye)
    {
        hiding.Clear();
        var closeUps = BattleContext.Camera.CloseUps;
        // During the introduction of a boss, heroes may be hidden.
        bool isIntroduction = BattleContext.Controller is { isPlayingBossDirection: true };
        foreach (var one in visibleUnits)
        {
            bool isTarget = closeUps.Shot != null && one.Figure.Object == closeUps.Fallen;
            bool canHide = !isIntroduction && !one.IsOnView && !isTarget && (!one.IsOwn || one.IsSummoned);
            if (one.IsLeftOut || canHide && (IsCutOff(one.Figure) || IsInTheWay(one, eye))) hiding.Add(one.Figure);
        }
        // Heroes can be sent to these objects. They aren't among the visible units, whom they would push aside.
        units.Clear();
        BattleContext.Field.interactionManager?.AddVisible(units);
        foreach (var thing in units)
        {
            if (thing.Get<Figure>() is not { } figure) continue;
            figure.ShowsGround = true;
            if (IsCutOff(figure) || IsInTheWay(new(thing, figure), eye, isUsable: true)) hiding.Add(figure);
        }
        foreach (var figure in hiding)
            if (!thin.Contains(figure)) thin.Add(figure);
        for (int i = thin.Count - 1; i >= 0; i--)
        {
            var figure = thin[i];
            bool isLeftOut = closeUps.LeavesOut(figure.Object);
            float goal = hiding.Contains(figure) ? OpacityOf(figure) : 1;
            float speed = IsUsable(figure) ? UsableFadeSpeed : FadeSpeed;
            if (isLeftOut) (goal, speed) = (0, LeavingSpeed);
            if (closeUps.Shot != null) speed = float.MaxValue; // The picture has changed at once.
            figure.Opacity = EffectMath.Approach(figure.Opacity, goal, speed * Clock.RealDelta);
            if (figure.Opacity >= 1) thin.RemoveAt(i);
        }
    }

    /// <summary>Returns the opacity of a unit while it hides another one.</summary>
    static float OpacityOf(Figure figure) => figure.Object.Get<StageUnitStatus>()?.getUnit().kind switch
    {
        _ when IsCutOff(figure) => 0,
        Unit.KIND.BOSS or Unit.KIND.SUPERMONSTER => HidingBossOpacity,
        Unit.KIND.INTERACTION => HidingUsableOpacity,
        _ => HidingOpacity,
    };

    static bool IsCutOff(Figure figure) => figure.Object.Get<Pickup>() is { IsCutOff: true };

    /// <summary>Whether a figure is an object to which heroes can be sent.</summary>
    static bool IsUsable(Figure figure) =>
        figure.Object.Get<StageUnitStatus>()?.getUnit().kind == Unit.KIND.INTERACTION;

    /// <summary>Whether an enemy or object hides a hero, or a boss on view, from the camera.</summary>
    /// <param name="isUsable">Whether heroes can be sent to the object. It must not even hide the legs of a fighter,
    /// because it stands there for a long time.</param>
    bool IsInTheWay(in VisibleUnit large, Transform eye, bool isUsable = false)
    {
        const float FirstPoint = 0.15f, BetweenPoints = 0.35f; // As shares of a fighter's height.
        const float Beside = 0.6f; // Width that is kept free beside a fighter, for weapons.
        float depth = Vector3.Dot(large.Place - eye.Position, eye.Forward), body = -1;
        foreach (var other in visibleUnits)
        {
            for (float along = FirstPoint; isUsable && !other.IsThing && along < 1; along += BetweenPoints)
            {
                var point = other.Place + new Vector3(other.Aside, other.VisualSize.Height * along, 0);
                if (Hides(large, point, other.VisualSize.Girth + Beside)) return true;
            }
            if (other.Figure == large.Figure || !other.IsOnView && !(large.Hides && other.IsOwn)) continue;
            float middle = other.VisualSize.Height * (large.IsThing ? AboveThing : 0.5f);
            // The figure may be drawn beside the place of its unit.
            if (!other.IsOnView && Hides(large, other.Place + new Vector3(other.Aside, middle, 0), 0)) return true;
            // Checks three points between the feet and the head of a boss on view.
            for (float along = 0; other.IsOnView && along <= 1; along += 0.5f)
                if (Hides(large, Vector3.Lerp(other.Place, other.Head, along), other.VisualSize.Girth / 2)) return true;
        }
        return false;

        bool Hides(in VisibleUnit large, Vector3 point, float girth)
        {
            var way = point - eye.Position;
            float far = Vector3.Dot(way, eye.Forward);
            if (far <= depth) return false;
            var crossed = eye.Position + way * (depth / far) - large.Place;
            if (crossed.Y <= 0 || crossed.Y >= large.VisualSize.Height) return false;
            float aside = MathF.Abs(Vector3.Dot(crossed, eye.Right));
            if (body < 0) body = large.Figure.MeasureHalfWidth(eye.Right) * VisibleUnit.Solid;
            return aside < body + girth;
        }
    }
}
