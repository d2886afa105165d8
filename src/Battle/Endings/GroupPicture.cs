namespace Fablemarch.Battle;

/// <summary>
/// The picture of a close-up that shows several units as large as possible. The camera moves a step nearer to it in
/// each frame.
/// </summary>
sealed class GroupPicture(CameraCloseUps closeUps)
{
    /// <summary>
    /// Share of the distance that the camera moves in each frame after it has arrived, see
    /// <see cref="CameraManager.Glide"/>.
    /// </summary>
    public const float Drift = 0.025f;

    // Boxes around those in the centre, along the axes of the camera.
    readonly List<(Vector3 Low, Vector3 High)> poses = new(8);

    public List<SceneObject> Units { get; } = new(8);

    /// <summary>Those who must be visible as a whole in their present pose, standing or lying.</summary>
    public List<Figure> Centre { get; } = new(8);

    /// <summary>Factor for the size of the units, which may jump and raise their arms.</summary>
    public required float Liveliness { get; init; }

    /// <summary>Least field of view, as a share of the narrowest one in a fight.</summary>
    public float Narrowest { get; set; }

    /// <summary>Highest place for heads, see <see cref="CameraFraming"/>.</summary>
    public float HighestHead { get; set; }

    /// <summary>Lowest place for feet, see <see cref="CameraFraming"/>.</summary>
    public float LowestFeet { get; set; }

    /// <summary>Share of half the picture's width that the units can fill.</summary>
    public float HalfWidth { get; init; } = CameraFraming.UsableHalfWidth;

    /// <summary>
    /// Whether a wide lens shows the units from near the ground, so that those in front are large, and a super monster
    /// towers behind them.
    /// </summary>
    public bool IsLow { get; init; }

    /// <summary>Whether those in the centre stand at an edge of the low picture, beside the banner.</summary>
    public bool IsAside { get; init; }

    CameraManager Rig => closeUps.Rig;

    /// <summary>Moves the camera a step nearer to the place from which it shows this picture.</summary>
    /// <param name="step">Share of the distance, see <see cref="CameraManager.Glide"/>. 1 for a cut.</param>
    /// <param name="catchesUp">Whether the camera moves quickly to those who are outside the picture. Otherwise, a
    /// picture would seem to jump.</param>
    public void Approach(float step, bool catchesUp)
    {
        LookAhead(step);
        poses.Clear();
        foreach (var figure in Centre) poses.Add(Rig.MeasureSeen(figure));

        var view = FindView();
        closeUps.SetCast(Units, view);
        foreach (var figure in Centre) closeUps.AddToCast(figure.Object);
        closeUps.IsDrifting = step <= Drift;
        Rig.MoveView(view, Rig.Glide(step));
        if (catchesUp) Rig.CatchUp(Frame(Rig.mainCamera.FieldOfView));
    }

    /// <summary>Turns the camera upwards at the end of a battle, see <see cref="CameraManager.LookAhead"/>.</summary>
    void LookAhead(float step)
    {
        const float TurnStep = 0.12f; // Share of the missing angle by which the camera turns in each frame.
        if (BattleContext.Phase > EndingPhase.Fight) Rig.LookAhead(step == 1 ? 1 : Rig.Glide(TurnStep), IsLow);
    }

    /// <summary>Returns the nearest view in which all units are visible.</summary>
    CameraView FindView()
    {
        // Share of the narrowest field of view in a fight with which the search begins.
        const float Closeness = 0.55f;
        const float ZoomStep = 1.07f; // Factor between two fields of view that are tried.
        // Factor for the usual height of the camera, above which it uses a wider field of view instead.
        const float MaxHeightFactor = 1.4f;
        const float PositionTolerance = 0.01f; // Distance in metres by which the camera may stand behind its start.
        const float WideLens = 50;
        var start = FindStart();
        if (IsLow) return new(Frame(WideLens).Nearest(start, isCentred: true), WideLens);
        float fieldOfView = Rig.minHeroCameraFov * Closeness;
        var place = FindPlace();
        // Fills the picture also with small units, and with those that are far away in a wide arena.
        while (!IsBehindStart() && fieldOfView > Rig.minHeroCameraFov * Narrowest)
        {
            fieldOfView /= ZoomStep;
            place = FindPlace();
        }
        // Uses a wider lens for units that stand far apart. From a greater distance, fog would make them pale.
        while (place.Y > Rig.defaultCameraPos.Y * MaxHeightFactor && fieldOfView < Rig.maxHeroCameraFov)
        {
            fieldOfView *= ZoomStep;
            place = FindPlace();
        }
        return new(place, fieldOfView);

        Vector3 FindPlace() => Frame(fieldOfView).Nearest(start, isCentred: true);

        bool IsBehindStart() => Vector3.Dot(start - place, Rig.ViewForward) >= PositionTolerance;
    }

    /// <summary>
    /// Returns the place at the usual height of the camera from which it looks at the middle of all units.
    /// </summary>
    Vector3 FindStart()
    {
        var (least, most) = MeasureUnits();
        // Without a banner, the picture has as much room above the units as below them.
        float depth = HighestHead == CameraFraming.BelowEdge ? (least.Z + most.Z) / 2 : least.Z;
        var middle = new Vector3((least.X + most.X) / 2, most.Y / 2, depth) - Rig.Transform.Position;
        // The camera draws back from there as far as necessary, and moves aside until all are in the picture.
        if (IsLow) return IsAside ? middle with { X = 2 * Units.Average(FindX) - FindX(Centre[0].Object) } : middle;
        return middle + Rig.ViewForward * ((Rig.defaultCameraPos.Y - middle.Y) / Rig.ViewForward.Y);
    }

    float FindX(SceneObject unit) => CameraManager.PlaceOf(unit).X - Rig.Transform.Position.X;

    /// <summary>Returns the corners of the box around all units.</summary>
    (Vector3 Least, Vector3 Most) MeasureUnits()
    {
        var least = new Vector3(float.MaxValue);
        var most = new Vector3(float.MinValue);
        foreach (var unit in Units)
        {
            var place = CameraManager.PlaceOf(unit);
            Include(place);
            // Jumps don't move the camera.
            float standing = unit.Transform.Position.Y + VisualSize.Of(unit).Height;
            Include(place with { Y = CloseUp.FindFallClip(unit) == null ? standing : CloseUp.GetTopOfHead(unit).Y });
        }
        foreach (var (low, high) in poses)
        {
            float depth = (low.Z + high.Z) / 2;
            Include(Rig.FromSeen(low with { Z = depth }));
            Include(Rig.FromSeen(high with { Z = depth }));
        }
        return (least, most);

        void Include(Vector3 point)
        {
            least = Vector3.Min(least, point);
            most = Vector3.Max(most, point);
        }
    }

    /// <summary>Calculates the camera positions from which all units are visible.</summary>
    CameraFraming Frame(float fieldOfView)
    {
        var framing = Rig.CreateFraming(fieldOfView, LowestFeet, HighestHead, HalfWidth);
        foreach (var unit in Units)
        {
            if (CloseUp.FindFallClip(unit) == null)
                Rig.Show(ref framing, unit, Liveliness, Liveliness, isWhole: true);
            else AddFalling(ref framing, unit);
            // Adds weapons and wings, which reach beyond the body.
            var place = CameraManager.PlaceOf(unit) - Rig.Transform.Position;
            var (left, right) = VisualSize.ReachOf(unit);
            framing.AddBox(place - new Vector3(left, 0, 0), place + new Vector3(right, 0, 0));
        }
        foreach (var (low, high) in poses) framing.AddSeenBox(low, high);
        if (BattleContext.Controller?.Ending is { VictorHeight: > 0, Victor: { } victor } ending)
            framing.Add(CameraManager.PlaceOf(victor) - Rig.Transform.Position, new(0, ending.VictorHeight));
        return framing;
    }

    /// <summary>Adds a falling unit, from its feet to the current position of its head.</summary>
    void AddFalling(ref CameraFraming framing, SceneObject unit)
    {
        const float HeadRoom = 0.2f; // Free space above its head, as a share of its height.
        var (girth, height) = VisualSize.Of(unit);
        float room = MathF.Max(girth / 2, height * HeadRoom);
        var head = CloseUp.GetTopOfHead(unit) - Rig.Transform.Position;
        Rig.Show(ref framing, unit, up: HeadRoom, isWhole: true);
        framing.Add(head - new Vector3(0, room, 0), new(room, room));
        Rig.ShowGroundInFront(ref framing, unit);
    }
}
