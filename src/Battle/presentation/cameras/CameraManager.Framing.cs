namespace Fablemarch.Battle;

// Where the main camera stands when all who fight are close together, and how far it may go from there.
public partial class CameraManager
{
    /// <summary>How far a step that is written for so many frames a second goes on the way to its end.</summary>
    const float GlideRate = 30;

    /// <summary>From the rig.</summary>
    protected internal Vector3 defaultCameraPos { get; set; }

    protected internal Quaternion defaultCameraRot { get; set; } = Quaternion.Identity;

    protected internal float defaultCameraFov { get; set; }

    /// <summary>Of the closest picture.</summary>
    protected internal float minHeroCameraFov { get; set; }

    /// <summary>Of the widest, and of the fixed camera.</summary>
    protected internal float maxHeroCameraFov { get; set; }

    /// <summary>Whoever stands close together round this point is seen from the default place.</summary>
    protected float centerHeroCameraX1 { get; set; }

    protected float centerHeroCameraZ { get; set; }

    protected internal float minHeroCameraX { get; set; }

    protected internal float maxHeroCameraX { get; set; }

    protected internal float minHeroCameraZ { get; set; }

    protected internal float maxHeroCameraZ { get; set; }

    /// <summary>Within this radius the picture stays closest.</summary>
    protected internal float default_distance { get; set; } = 3;

    /// <summary>Until then the camera glides to its default place, whatever is asked for.</summary>
    protected double default_lerp_time { get; set; }

    /// <summary>What must be seen beside the units.</summary>
    protected List<Vector3> SpecialCameraInPoints { get; } = [];

    /// <summary>Of a giant no more than this must be seen: he may tower into the title, else those at his feet would be specks.</summary>
    protected virtual float Tallest => 6;

    /// <summary>Of who is broader no more than this must be seen to each side.</summary>
    protected virtual float Broadest => 2;

    public void AddSpecialCameraInPoints(Vector3 point) => SpecialCameraInPoints.Add(point);

    public void RemoveSpecialCameraInPoints(Vector3 point) => SpecialCameraInPoints.Remove(point);

    /// <summary>Of who stands far back it is the head that must be seen.</summary>
    [FixedName] public Vector3 getUnitPos(SceneObject unit)
    {
        var place = unit.Transform.Position;
        return place.Z > 6 && unit.Get<ActorNode>() is { } nodes ? nodes.GetTransformFromNode(ActorNode.Type.ModelHead)!.Position : place;
    }

    /// <summary>Where the camera stands to see a piece of the ground, and how wide the piece is: 0 for the closest picture, 1 for the widest.</summary>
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

    /// <param name="across">So many times his own room he takes.</param>
    /// <param name="isWhole">Also a giant, up to his crown.</param>
    internal void Show(ref CameraFraming finder, SceneObject unit, float across = 1, float up = 1, bool isWhole = false)
    {
        const float TallGauge = 0.5f, FromEdge = 0.8f, Outside = 0.5f;
        var (girth, height) = VisualSize.Of(unit);
        if (unit.Get<HeroStateManager>() is { HasBossBar: true } or { IsInDanger: true }) (girth, height) = (girth + FromEdge, height + TallGauge);
        var feet = unit.Transform.Position - Transform.Position;
        if (unit.Get<ReactionPose>() is { } pose) feet += new Vector3(pose.SideOffset, 0, pose.DepthOffset); // Where it is shown.
        if (!BattleMode.Current.IsDuel && unit.Get<StageAIHandler>()?.IsRedTeam() == true) // Who comes from afar is awaited at the edge of the field.
            (feet.X, feet.Z) = (MathF.Min(feet.X, maxHeroCameraX + Outside), MathF.Max(feet.Z, minHeroCameraZ - Outside));
        finder.Add(feet with { Y = 0 }, new(MathF.Min(girth, Broadest) * across, (isWhole ? height : MathF.Min(height, Tallest) + Headroom(unit)) * up));
    }

    /// <summary>What must be seen above somebody's head beside the usual.</summary>
    protected virtual float Headroom(SceneObject unit) => 0;

    /// <summary>The share of the way that a glide goes in this frame; the same in a second at any frame rate.</summary>
    /// <param name="step">That of one frame in thirty a second.</param>
    protected internal float Glide(float step) => 1 - MathF.Pow(1 - step, Clock.RealDelta * GlideRate);
}
