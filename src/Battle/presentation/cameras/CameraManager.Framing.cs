namespace Fablemarch.Battle;

// Default position of the main camera, its limits, and how it finds a position that shows all units.
public partial class CameraManager
{
    /// <summary>Frames per second for which the shares in calls of <see cref="Glide"/> are given.</summary>
    const float GlideRate = 30;

    /// <summary>Relative to the rig.</summary>
    protected internal Vector3 defaultCameraPos { get; set; }

    protected internal Quaternion defaultCameraRot { get; set; } = Quaternion.Identity;

    protected internal float defaultCameraFov { get; set; }

    /// <summary>Narrowest field of view, in degrees.</summary>
    protected internal float minHeroCameraFov { get; set; }

    /// <summary>Widest field of view, in degrees. The fixed camera always has it.</summary>
    protected internal float maxHeroCameraFov { get; set; }

    /// <summary>Middle of the area that is seen from the default position.</summary>
    protected float centerHeroCameraX1 { get; set; }

    protected float centerHeroCameraZ { get; set; }

    protected internal float minHeroCameraX { get; set; }

    protected internal float maxHeroCameraX { get; set; }

    protected internal float minHeroCameraZ { get; set; }

    protected internal float maxHeroCameraZ { get; set; }

    /// <summary>Radius of the units' area up to which the field of view is the narrowest.</summary>
    protected internal float default_distance { get; set; } = 3;

    /// <summary>Time until which the camera moves to its default position, whatever its mode is.</summary>
    protected double default_lerp_time { get; set; }

    /// <summary>Points that the camera must show in addition to the units.</summary>
    protected List<Vector3> SpecialCameraInPoints { get; } = [];

    /// <summary>
    /// Greatest height of a unit that must be visible. The top of a colossal may lie behind the title, otherwise the heroes would be too small.
    /// </summary>
    protected virtual float Tallest => 6;

    /// <summary>Greatest width to each side of a unit that must be visible.</summary>
    protected virtual float Broadest => 2;

    public void AddSpecialCameraInPoints(Vector3 point) => SpecialCameraInPoints.Add(point);

    public void RemoveSpecialCameraInPoints(Vector3 point) => SpecialCameraInPoints.Remove(point);

    /// <summary>Point of a unit that the camera must show: its head if it is far back, otherwise its feet.</summary>
    [FixedName] public Vector3 getUnitPos(SceneObject unit)
    {
        var place = unit.Transform.Position;
        return place.Z > 6 && unit.Get<ActorNode>() is { } nodes ? nodes.GetTransformFromNode(ActorNode.Type.ModelHead)!.Position : place;
    }

    /// <summary>Camera position for an area of the ground. The ratio is 0 for the narrowest field of view and 1 for the widest.</summary>
    protected internal Vector3 Aim(float minX, float maxX, float minZ, float maxZ, out float ratio)
    {
        float widest = new Vector2(maxHeroCameraX - minHeroCameraX, maxHeroCameraZ - minHeroCameraZ).Length() / 2;
        float wide = new Vector2(maxX - minX, maxZ - minZ).Length() / 2;
        ratio = MathF.Max(0, wide - default_distance) / (widest - default_distance);
        float share = MathF.Min(1, ratio);
        return defaultCameraPos + new Vector3(
            (minX + maxX) / 2 - float.Lerp(centerHeroCameraX1, (minHeroCameraX + maxHeroCameraX) / 2, share), 0,
            (minZ + maxZ) / 2 - float.Lerp(centerHeroCameraZ, (minHeroCameraZ + maxHeroCameraZ) / 2, share));
    }

    internal CameraFraming Finder(float fieldOfView) =>
        new(defaultCameraRot, fieldOfView, screen.Size.X / screen.Size.Y,
            BattleContext.Display.OrNull()?.IsChainAttackResultShown == true ? CameraFraming.AboveResults
            : BattleContext.Field.stageEvent.OrNull()?.SpeaksDuringFight == true ? CameraFraming.AboveTalk : CameraFraming.AboveHeroes);

    /// <param name="across">Factor for the width.</param>
    /// <param name="isWhole">Whether the unit must be visible up to its top, whatever its height.</param>
    internal void Show(ref CameraFraming finder, SceneObject unit, float across = 1, float up = 1, bool isWhole = false)
    {
        const float TallGauge = 0.5f, FromEdge = 0.8f, Outside = 0.5f;
        var (girth, height) = VisualSize.Of(unit);
        if (unit.Get<HeroStateManager>() is { HasBossBar: true } or { IsInDanger: true }) (girth, height) = (girth + FromEdge, height + TallGauge);
        var feet = unit.Transform.Position - Transform.Position;
        if (unit.Get<ReactionPose>() is { } pose) feet += new Vector3(pose.SideOffset, 0, pose.DepthOffset); // Where it is shown.
        // Enemies that enter from far away are expected at the edge of the field.
        if (!BattleMode.Current.IsDuel && unit.Get<StageAIHandler>()?.IsRedTeam() == true)
            (feet.X, feet.Z) = (MathF.Min(feet.X, maxHeroCameraX + Outside), MathF.Max(feet.Z, minHeroCameraZ - Outside));
        finder.Add(feet with { Y = 0 }, new(MathF.Min(girth, Broadest) * across, (isWhole ? height : MathF.Min(height, Tallest) + Headroom(unit)) * up));
    }

    /// <summary>Additional room above a unit's head.</summary>
    protected virtual float Headroom(SceneObject unit) => 0;

    /// <summary>Share of the way for this frame. The camera moves at the same speed at any frame rate.</summary>
    /// <param name="step">Share of the way for one frame at 30 frames per second.</param>
    protected internal float Glide(float step) => 1 - MathF.Pow(1 - step, Clock.RealDelta * GlideRate);
}
