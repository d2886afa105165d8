namespace Fablemarch.Battle;

// Default position of the main camera, its limits, and how it finds a position that shows all units.
public partial class CameraManager
{
    /// <summary>Frame rate to which the argument of <see cref="Glide"/> refers.</summary>
    const float GlideRate = 30;

    /// <summary>Angle in degrees by which the camera has been turned upwards, see <see cref="LookAhead"/>.</summary>
    float raised;

    /// <summary>Default position of the camera, relative to the camera rig.</summary>
    protected internal Vector3 defaultCameraPos { get; set; }

    protected internal Quaternion defaultCameraRot { get; set; } = Quaternion.Identity;

    protected internal float defaultCameraFov { get; set; }

    /// <summary>Narrowest field of view of the battle camera, in degrees.</summary>
    protected internal float minHeroCameraFov { get; set; }

    /// <summary>Widest field of view of the battle camera, in degrees. The fixed camera always has it.</summary>
    protected internal float maxHeroCameraFov { get; set; }

    /// <summary>
    /// Position along the x axis of the middle of the area that is visible from the default position.
    /// </summary>
    protected float centerHeroCameraX1 { get; set; }

    protected float centerHeroCameraZ { get; set; }

    protected internal float minHeroCameraX { get; set; }

    protected internal float maxHeroCameraX { get; set; }

    protected internal float minHeroCameraZ { get; set; }

    protected internal float maxHeroCameraZ { get; set; }

    /// <summary>Radius of the area occupied by units up to which the camera uses its narrowest field of view.</summary>
    protected internal float default_distance { get; set; } = 3;

    /// <summary>
    /// Point in time, in seconds of game time, until which the camera moves to its default position, regardless of its
    /// mode.
    /// </summary>
    protected double default_lerp_time { get; set; }

    /// <summary>Points that the camera must show in addition to the units.</summary>
    protected List<Vector3> SpecialCameraInPoints { get; } = [];

    /// <summary>
    /// Largest height of a unit that the camera keeps visible. The top of a taller unit may lie behind the title bar.
    /// </summary>
    protected virtual float Tallest => 6;

    /// <summary>Metres outside the field up to which the camera shows an entering enemy.</summary>
    protected virtual float Outside => 0.5f;

    /// <summary>
    /// Largest position along the x axis, relative to the camera rig, at which the camera shows enemies. Those who are
    /// farther away are expected there.
    /// </summary>
    protected virtual float FarthestEnemy => maxHeroCameraX + Outside;

    /// <summary>Largest half width of a unit that the camera keeps visible.</summary>
    protected virtual float Broadest => 2;

    /// <summary>Largest share by which units grow in the picture in a second while the camera follows them.</summary>
    protected virtual float GrowthPerSecond => 0.4f;

    /// <summary>Largest share by which units shrink in the picture in a second.</summary>
    protected virtual float ShrinkingPerSecond => 0.7f;

    /// <summary>Direction in which the camera looks while it follows the fight.</summary>
    internal Vector3 ViewForward => Vector3.Transform(Vector3.UnitZ, defaultCameraRot);

    /// <summary>Direction to the right of the picture while the camera follows the fight.</summary>
    internal Vector3 ViewRight => Vector3.Transform(Vector3.UnitX, defaultCameraRot);

    /// <summary>Direction to the top of the picture while the camera follows the fight.</summary>
    internal Vector3 ViewUp => Vector3.Transform(Vector3.UnitY, defaultCameraRot);

    public void AddSpecialCameraInPoints(Vector3 point) => SpecialCameraInPoints.Add(point);

    public void RemoveSpecialCameraInPoints(Vector3 point) => SpecialCameraInPoints.Remove(point);

    /// <summary>
    /// Returns the point of a unit that the camera must show: its head if the unit is far back, otherwise its feet.
    /// </summary>
    [FixedName] public Vector3 getUnitPos(SceneObject unit)
    {
        var place = unit.Transform.Position;
        return place.Z > 6 && unit.Get<ActorNode>() is { } nodes
            ? nodes.GetTransformFromNode(ActorNode.Type.ModelHead)!.Position
            : place;
    }

    /// <summary>
    /// Returns the camera position for an area of the ground. The ratio is 0 for the narrowest field of view, and 1 or
    /// more for the widest.
    /// </summary>
    protected internal Vector3 Aim(float minX, float maxX, float minZ, float maxZ, out float ratio)
    {
        float widest = new Vector2(maxHeroCameraX - minHeroCameraX, maxHeroCameraZ - minHeroCameraZ).Length() / 2;
        float wide = new Vector2(maxX - minX, maxZ - minZ).Length() / 2;
        ratio = MathF.Max(0, wide - default_distance) / (widest - default_distance);
        float share = MathF.Min(1, ratio);
        // Middle of the area that is visible from the default position with this field of view.
        float x = float.Lerp(centerHeroCameraX1, (minHeroCameraX + maxHeroCameraX) / 2, share);
        float z = float.Lerp(centerHeroCameraZ, (minHeroCameraZ + maxHeroCameraZ) / 2, share);
        return defaultCameraPos + new Vector3((minX + maxX) / 2 - x, 0, (minZ + maxZ) / 2 - z);
    }

    /// <summary>Creates the calculation of a camera position from which all units are visible.</summary>
    /// <param name="below">Lowest place for feet, see <see cref="CameraFraming"/>. Null: above everything that covers
    /// the lower part of the screen.</param>
    /// <param name="side">Share of half the picture's width that the units can fill.</param>
    internal CameraFraming CreateFraming(float fieldOfView, float? below = null,
        float above = CameraFraming.BelowNames, float side = CameraFraming.UsableHalfWidth) =>
        new(defaultCameraRot, fieldOfView, ShapeOfPicture, below ?? FindLowestFeet(), above, side, side);

    /// <summary>Width of the picture divided by its height.</summary>
    protected float ShapeOfPicture => screen.Size.X / screen.Size.Y;

    /// <summary>
    /// Returns the lowest place for feet above everything that covers the lower part of the screen during the fight.
    /// </summary>
    static float FindLowestFeet()
    {
        if (BattleContext.Display is { IsChainAttackResultShown: true }) return CameraFraming.AboveResults;
        bool isTalk = BattleContext.Field.stageEvent is { SpeaksDuringFight: true, talkevent.IsAboveCards: true };
        return isTalk ? CameraFraming.AboveTalk : CameraFraming.AboveHeroes;
    }

    /// <summary>
    /// Turns the camera upwards at the end of a battle, so that the scenery fills the picture behind the units, and not
    /// the floor. Its distance from them remains.
    /// </summary>
    /// <param name="share">Share of the missing angle by which the camera turns now.</param>
    /// <param name="isLow">Whether the camera looks almost straight ahead, so that a super monster towers over the
    /// heroes.</param>
    internal void LookAhead(float share, bool isLow = false)
    {
        const float Rise = 8, LowAngle = 3; // Degrees by which the camera rises, and by which it still looks down.
        float slope = ViewForward.Y, usual = raised - MathF.Asin(slope) * (180 / MathF.PI);
        float step = ((isLow ? usual - LowAngle : Rise) - raised) * share;
        raised += step;
        defaultCameraRot *= Quaternion.CreateFromAxisAngle(Vector3.UnitX, -step * (MathF.PI / 180));
        defaultCameraPos *= new Vector3(1, ViewForward.Y / slope, 1);
        mainCamera.Transform.Rotation = defaultCameraRot;
    }

    /// <summary>
    /// Lowers a view of a unit around it until the scenery behind the field is visible. From the usual height, a small
    /// unit would stand in front of nothing but floor. The size of the unit in the picture remains.
    /// </summary>
    /// <param name="highestFloor">Where the scenery begins (0: middle of the picture, 1: its upper edge).</param>
    internal (CameraView View, Quaternion Turn) ShowScenery(CameraView view, SceneObject unit, float highestFloor)
    {
        const float BehindField = 2.5f; // Distance between the field and the scenery.
        var ahead = ViewForward;
        var feet = unit.Transform.Position - Transform.Position;
        float distance = (feet.Z - view.Position.Z) / ahead.Z;
        var aim = view.Position + ahead * distance;
        float behind = maxHeroCameraZ + BehindField - feet.Z, above = view.HalfHeight * highestFloor;
        float usual = MathF.Asin(-ahead.Y);
        float angle = MathF.Atan((aim.Y - feet.Y + above * distance) / behind) + MathF.Atan(above);
        if (angle >= usual) return (view, defaultCameraRot);
        var turn = defaultCameraRot * Quaternion.CreateFromAxisAngle(Vector3.UnitX, angle - usual);
        return (view with { Position = aim - Vector3.Transform(Vector3.UnitZ, turn) * distance }, turn);
    }

    /// <summary>Adds a unit to those that the camera must show.</summary>
    /// <param name="across">Factor for the width.</param>
    /// <param name="isWhole">Whether the unit must be visible up to its top, whatever its height.</param>
    /// <param name="outwards">Metres by which the unit may stand nearer to the edge than others.</param>
    /// <param name="shift">Way from the unit to the place that must be visible instead.</param>
    internal void Show(ref CameraFraming finder, SceneObject unit, float across = 1, float up = 1, bool isWhole = false,
        float outwards = 0, Vector3 shift = default)
    {
        const float GaugeHeight = 0.5f; // Metres of additional space above a unit with a large health bar or a warning.
        // Metres of additional space at both sides of a unit with a large health bar or a warning.
        const float GaugeMargin = 0.8f;
        var (girth, height) = VisualSize.Of(unit);
        if (unit.Get<HeroStateManager>() is { HasBossBar: true } or { IsInDanger: true })
            (girth, height) = (girth + GaugeMargin, height + GaugeHeight);
        var feet = PlaceOf(unit) + shift - Transform.Position;
        if (!BattleMode.Current.IsDuel && unit.Get<StageAIHandler>()?.IsRedTeam() == true)
        {
            feet.X = MathF.Min(feet.X, FarthestEnemy);
            feet.Z = MathF.Max(feet.Z, minHeroCameraZ - Outside);
        }
        float shownHeight = isWhole ? height : MathF.Min(height, Tallest) + Headroom(unit);
        finder.Add(feet with { Y = 0 }, new(MathF.Min(girth, Broadest) * across - outwards, shownHeight * up));
    }

    /// <summary>Adds the ground in front of a unit's feet, which a round body also covers.</summary>
    internal void ShowGroundInFront(ref CameraFraming finder, SceneObject unit)
    {
        var feet = unit.Transform.Position - Transform.Position;
        finder.Add(feet - new Vector3(0, 0, VisualSize.Of(unit).Girth), default);
    }

    /// <summary>
    /// Returns the opposite corners of a box around a figure in its present pose, with everything that it holds. They
    /// are relative to the rig, along the axes of the camera.
    /// </summary>
    internal (Vector3 Low, Vector3 High) MeasureSeen(Figure figure)
    {
        var back = Quaternion.Inverse(defaultCameraRot);
        var (origin, (low, high)) = (Vector3.Transform(Transform.Position, back), figure.MeasurePose(back));
        return (low - origin, high - origin);
    }

    /// <summary>Returns half the width of the picture at the distance of a point that is relative to the rig.</summary>
    internal float FindHalfWidth(CameraView view, Vector3 point) =>
        Vector3.Dot(point - view.Position, ViewForward) * view.HalfHeight * screen.Size.X / screen.Size.Y;

    /// <summary>
    /// Returns the position in the world of a point that is relative to the rig, along the axes of the camera.
    /// </summary>
    internal Vector3 FromSeen(Vector3 point) => Transform.Position + Vector3.Transform(point, defaultCameraRot);

    /// <summary>
    /// Returns the place at which a unit is drawn. For a hero who runs to the side of a fallen boss, returns the end of
    /// the way, so that the camera doesn't move back and forth.
    /// </summary>
    internal static Vector3 PlaceOf(SceneObject unit)
    {
        if (BattleContext.Controller is { } controller
            && controller.Ending.Places.TryGetValue(unit, out var place))
        {
            return place;
        }
        return LastBlow.FindDrawnPlace(unit);
    }

    /// <summary>Whether a unit is drawn completely beyond the left or the right edge of the screen.</summary>
    internal bool IsOutside(SceneObject unit)
    {
        var (left, right) = VisualSize.ReachOf(unit);
        var place = unit.Transform.Position;
        var room = new Vector3(MathF.Max(left, right), 0, 0);
        if (unit.Get<ReactionPose>() is { } pose) place.X += pose.SideOffset;
        return ToScreen(place + room).X < 0 || ToScreen(place - room).X > screen.Size.X;
    }

    /// <summary>
    /// Limits how quickly the units grow or shrink in the picture when the camera moves to a view in this frame.
    /// </summary>
    private protected CameraView Calm(CameraView next)
    {
        float now = View.Position.Y * View.HalfHeight, wanted = next.Position.Y * next.HalfHeight;
        if (isFix || now <= 0 || wanted <= 0) return next;
        float allowed = Math.Clamp(wanted, now * MathF.Exp(-GrowthPerSecond * Clock.RealDelta),
            now * MathF.Exp(ShrinkingPerSecond * Clock.RealDelta));
        float higher = (allowed - wanted) / next.HalfHeight;
        return next with { Position = next.Position + ViewForward * (higher / ViewForward.Y) };
    }

    /// <summary>Returns the additional free space above a unit's head.</summary>
    protected virtual float Headroom(SceneObject unit) => 0;

    /// <summary>
    /// Converts the share of a movement per frame to the current frame rate, so that the camera's speed doesn't depend
    /// on it.
    /// </summary>
    /// <param name="step">Share of the way for one frame at 30 frames per second.</param>
    protected internal float Glide(float step) => 1 - MathF.Pow(1 - step, Clock.RealDelta * GlideRate);
}
