namespace Fablemarch.Battle;

// Tells which units the present close-up shows, and where its edges are.
public sealed partial class CameraCloseUps
{
    readonly List<SceneObject> cast = new(8);
    CameraView goal; // To which the camera moves in a close-up of several units.

    /// <summary>
    /// Units that the present close-up keeps completely in the picture. Without a close-up, those of the last one.
    /// </summary>
    public IReadOnlyList<SceneObject> Cast => cast;

    /// <summary>
    /// Whether units are moved so that no edge of the close-up cuts one off: at the fall of a boss, while a story
    /// offers a chain attack, at the end of a battle, and in the last story scene. The units in <see cref="Cast"/> stay
    /// in the picture.
    /// </summary>
    public bool HasCast
    {
        get
        {
            if (cast.Count == 0 || IsFightGoingOn) return false;
            bool isEnd = watchingEnd is { Ended: false };
            bool isLastScene = BattleContext.IsOver && Rig.Talk.IsListening;
            return IsWatchingFall || isEnd || isLastScene || IsBossOffered;
        }
    }

    /// <summary>
    /// Whether the camera has nearly arrived at the view of the present close-up, and moves slowly now.
    /// </summary>
    internal bool IsDrifting { get; set; }

    /// <summary>Sets which units the present close-up shows, and the view to which its camera moves.</summary>
    internal void SetCast(List<SceneObject> units, CameraView view)
    {
        goal = view;
        IsDrifting = false;
        cast.Clear();
        cast.AddRange(units);
    }

    internal CameraView Goal => goal;

    internal void AddToCast(SceneObject unit) => cast.Add(unit);

    /// <summary>
    /// Moves the camera slowly nearer after it has arrived, so that the picture never stands still.
    /// </summary>
    internal void ApproachSlowly()
    {
        const float Nearest = 0.94f; // Share of the field of view at the end of the movement.
        const float Step = 0.012f; // Share of the way in each frame.
        Rig.MoveView(goal with { FieldOfView = goal.FieldOfView * Nearest }, Rig.Glide(Step));
    }

    /// <summary>
    /// Returns the ranges in which the left and the right edge of the picture lie until the close-up ends, as distances
    /// to the right of a point on the ground. While the camera approaches quickly, its present edges don't count.
    /// </summary>
    public ((float Low, float High) Left, (float Low, float High) Right) FindEdges(Vector3 point)
    {
        var later = FindEdges(goal, point);
        var now = IsDrifting ? FindEdges(Rig.View, point) : later;
        return (Sort(now.Left, later.Left), Sort(now.Right, later.Right));

        static (float Low, float High) Sort(float one, float other) => (MathF.Min(one, other), MathF.Max(one, other));
    }

    (float Left, float Right) FindEdges(CameraView view, Vector3 point)
    {
        point -= Rig.Transform.Position;
        float halfWidth = Rig.FindHalfWidth(view, point), aside = Vector3.Dot(point - view.Position, Rig.ViewRight);
        return (-halfWidth - aside, halfWidth - aside);
    }

    /// <summary>Whether the middle of a unit is within the left and the right edge of the present close-up.</summary>
    /// <param name="reach">Distance beyond both edges that also counts.</param>
    internal bool IsInPicture(SceneObject unit, float reach = 0)
    {
        var (left, right) = FindEdges(CameraManager.PlaceOf(unit));
        return left.High < reach && right.Low > -reach;
    }

    /// <summary>
    /// Whether the upper edge of the present close-up cuts off the head of a unit, or the plate about the last blow
    /// would cover it.
    /// </summary>
    /// <param name="top">Top of its head.</param>
    public bool HidesHead(Vector3 top)
    {
        var offset = top - Rig.Transform.Position - goal.Position;
        float highest = IsWatchingFall ? FallCloseUp.HighestHead : 1;
        return Vector3.Dot(offset, Rig.ViewUp) > Vector3.Dot(offset, Rig.ViewForward) * goal.HalfHeight * highest;
    }

    /// <summary>Returns the view for a close-up of a unit of any height.</summary>
    internal CameraView FindView(SceneObject unit)
    {
        const float AimHeight = 0.44f; // Height at which the camera aims, as a share of the unit's height.
        const float HeightShare = 0.5f; // Share of the picture's height that the unit takes up.
        float height = MathF.Max(2, VisualSize.Of(unit).Height);
        float distance = (Rig.defaultCameraPos.Y - height * AimHeight) / -Rig.ViewForward.Y;
        float fieldOfView = MathF.Atan(height / HeightShare / 2 / distance) * (360 / MathF.PI);
        return new(unit.Transform.Position - Rig.Transform.Position - Rig.ViewForward * distance, fieldOfView);
    }
}
