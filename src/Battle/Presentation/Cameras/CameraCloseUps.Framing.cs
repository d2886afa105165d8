namespace Fablemarch.Battle;

// Finds the positions of the camera for close-ups.
public sealed partial class CameraCloseUps
{
    /// <summary>Free space above the head of a falling unit, as a share of its height.</summary>
    const float HeadRoom = 0.2f;

    // Boxes around those in the centre of the picture, along the axes of the camera.
    readonly List<(Vector3 Low, Vector3 High)> poses = new(8);

    /// <summary>
    /// Moves the camera a step nearer to the place from which it shows all given units as large as possible.
    /// </summary>
    /// <param name="closeness">Share of the narrowest field of view with which the search begins. It ends where the
    /// units fill the picture.</param>
    /// <param name="narrowest">Least share of the narrowest field of view.</param>
    /// <param name="step">Share of the distance that the camera moves, see <see cref="CameraManager.Glide"/>.</param>
    /// <param name="liveliness">Factor for the size of the units, which may jump.</param>
    /// <param name="centre">Those who must be visible as a whole in their present pose, standing or lying.</param>
    /// <param name="above">Highest place for heads if there is a centre or a lowest place for feet, see
    /// <see cref="CameraFraming"/>.</param>
    /// <param name="below">Lowest place for feet. Null for the usual one.</param>
    /// <param name="catchesUp">Whether the camera moves quickly to those who are outside the picture. Otherwise, a
    /// picture would seem to jump.</param>
    void ComeClose(List<SceneObject> seen, float closeness, float narrowest, float step, float liveliness = 1,
        List<Figure>? centre = null, float above = CameraFraming.BelowBanner, float? below = null,
        bool catchesUp = true)
    {
        const float ZoomStep = 1.07f; // Factor between two fields of view that are tried.
        // Factor for the usual height of the camera, above which it uses a wider field of view instead.
        const float MaxHeightFactor = 1.4f;
        const float PositionTolerance = 0.01f; // Distance in metres by which the camera may stand behind its start.
        const float TurnStep = 0.12f; // Share of the missing angle by which the camera turns in each frame.
        if (BattleMode.Current.HasStory && BattleContext.Controller is { } battle
            && (battle.isOver || battle.Ending.LastHero != null))
        {
            Rig.LookAhead(step == 1 ? 1 : Rig.Glide(TurnStep));
        }
        var ahead = Vector3.Transform(Vector3.UnitZ, Rig.defaultCameraRot);
        var least = new Vector3(float.MaxValue);
        var most = new Vector3(float.MinValue);
        foreach (var one in seen)
        {
            var shown = CameraManager.PlaceOf(one);
            (least, most) = (Vector3.Min(least, shown), Vector3.Max(most, shown));
            // Jumps don't move the camera.
            most.Y = MathF.Max(most.Y,
                FindFallClip(one) == null ? one.Transform.Position.Y + VisualSize.Of(one).Height : GetTopOfHead(one).Y);
        }
        bool isCentred = centre != null;
        poses.Clear();
        for (int i = 0; isCentred && i < centre!.Count; i++)
        {
            var (low, high) = Rig.MeasureSeen(centre[i]);
            poses.Add((low, high));
            low.Z = high.Z = (low.Z + high.Z) / 2;
            var (feet, head) = (Rig.FromSeen(low), Rig.FromSeen(high));
            (least, most) = (Vector3.Min(least, Vector3.Min(feet, head)), Vector3.Max(most, Vector3.Max(feet, head)));
        }
        // Without a banner, the picture has as much room above the units as below them.
        float depth = isCentred && above == CameraFraming.BelowEdge ? (least.Z + most.Z) / 2 : least.Z;
        var middle = new Vector3((least.X + most.X) / 2, most.Y / 2, depth) - Rig.Transform.Position;
        float view = Rig.minHeroCameraFov * closeness;
        var start = middle + ahead * ((Rig.defaultCameraPos.Y - middle.Y) / ahead.Y);
        var place = Seen(view).Nearest(start, isCentred);
        // Fills the picture also with small units, and with those that are far away in a wide arena.
        while (Vector3.Dot(start - place, ahead) < PositionTolerance && view > Rig.minHeroCameraFov * narrowest)
            place = Seen(view /= ZoomStep).Nearest(start, isCentred);
        // Uses a wider lens for units that stand far apart. From a greater distance, fog would make them pale.
        while (place.Y > Rig.defaultCameraPos.Y * MaxHeightFactor && view < Rig.maxHeroCameraFov)
            place = Seen(view *= ZoomStep).Nearest(start, isCentred);
        SetCast(seen, place, view);
        IsDrifting = step <= Drift;
        for (int i = 0; isCentred && i < centre!.Count; i++) cast.Add(centre[i].Object);
        Rig.MoveView(place, view, Rig.Glide(step));
        if (catchesUp) Rig.CatchUp(Seen(Rig.mainCamera.FieldOfView));

        CameraFraming Seen(float view)
        {
            var finder = isCentred || below != null
                ? Rig.CreateFraming(view, below ?? CameraFraming.AboveEdge, above)
                : Rig.CreateFraming(view, above: CameraFraming.BelowDeath);
            foreach (var one in seen)
            {
                if (FindFallClip(one) == null) Rig.Show(ref finder, one, liveliness, liveliness, isWhole: true);
                else ShowFalling(ref finder, one);
                if (!isCentred) continue;
                var place = CameraManager.PlaceOf(one) - Rig.Transform.Position;
                var (left, right) = VisualSize.ReachOf(one);
                // With everything that it holds.
                finder.AddBox(place - new Vector3(left, 0, 0), place + new Vector3(right, 0, 0));
            }
            foreach (var pose in poses) finder.AddSeenBox(pose.Low, pose.High);
            if (BattleContext.Controller?.Ending is { VictorHeight: > 0 and var height,
                Victor: { Destroyed: false } victor })
            {
                finder.Add(CameraManager.PlaceOf(victor) - Rig.Transform.Position, new(0, height));
            }
            return finder;
        }
    }

    /// <summary>Sets which units the present close-up shows, and the view to which its camera moves.</summary>
    internal void SetCast(List<SceneObject> seen, Vector3 place, float fieldOfView)
    {
        (goal, IsDrifting) = ((place, fieldOfView), false);
        cast.Clear();
        cast.AddRange(seen);
    }

    /// <summary>
    /// Returns the ranges in which the left and the right edge of the picture lie until the close-up ends, as distances
    /// to the right of a point on the ground. While the camera approaches quickly, its present edges don't count.
    /// </summary>
    public ((float Low, float High) Left, (float Low, float High) Right) FindEdges(Vector3 point)
    {
        var later = EdgesFrom(goal);
        var now = IsDrifting ? EdgesFrom((Rig.mainCamera.Transform.LocalPosition, Rig.mainCamera.FieldOfView)) : later;
        return ((MathF.Min(now.Left, later.Left), MathF.Max(now.Left, later.Left)),
            (MathF.Min(now.Right, later.Right), MathF.Max(now.Right, later.Right)));

        (float Left, float Right) EdgesFrom((Vector3 Place, float FieldOfView) view)
        {
            var offset = point - Rig.Transform.Position - view.Place;
            var screen = Interface.Get(Loop).Size;
            float halfWidth = Vector3.Dot(offset, Vector3.Transform(Vector3.UnitZ, Rig.defaultCameraRot))
                * MathF.Tan(view.FieldOfView * (MathF.PI / 360)) * screen.X / screen.Y;
            float aside = Vector3.Dot(offset, Vector3.Transform(Vector3.UnitX, Rig.defaultCameraRot));
            return (-halfWidth - aside, halfWidth - aside);
        }
    }

    /// <summary>
    /// Whether the upper edge of the present close-up cuts off the head of a unit, or the plate about the last blow
    /// would cover it.
    /// </summary>
    /// <param name="top">Top of its head.</param>
    public bool HidesHead(Vector3 top)
    {
        float above = !IsWatchingFall ? 1 : IsFreeOfDisplay ? CameraFraming.BelowLastDeath : CameraFraming.BelowDeath;
        var offset = top - Rig.Transform.Position - goal.Place;
        return Vector3.Dot(offset, Vector3.Transform(Vector3.UnitY, Rig.defaultCameraRot))
            > Vector3.Dot(offset, Vector3.Transform(Vector3.UnitZ, Rig.defaultCameraRot))
                * MathF.Tan(goal.FieldOfView * (MathF.PI / 360)) * above;
    }

    /// <summary>
    /// Calculates a camera position that shows a boss from its feet to the top of its head, also while it jumps, and
    /// all <see cref="shown"/> units.
    /// </summary>
    CameraFraming FrameBoss(SceneObject boss, float fieldOfView)
    {
        var framing = Rig.CreateFraming(fieldOfView);
        framing.Add(GetTopOfHead(boss) - Rig.Transform.Position, default);
        AddGroundInFront(ref framing, boss);
        foreach (var one in shown) Rig.Show(ref framing, one);
        return framing;
    }

    /// <summary>
    /// Adds a falling unit to the area that the camera must show, from its feet to the current position of its head.
    /// </summary>
    void ShowFalling(ref CameraFraming finder, SceneObject one)
    {
        var (girth, height) = VisualSize.Of(one);
        float room = MathF.Max(girth / 2, height * HeadRoom);
        Rig.Show(ref finder, one, up: HeadRoom, isWhole: true);
        finder.Add(GetTopOfHead(one) - Rig.Transform.Position - new Vector3(0, room, 0), new(room, room));
        AddGroundInFront(ref finder, one);
    }

    /// <summary>Adds the ground in front of a unit's feet, which a round body also covers.</summary>
    void AddGroundInFront(ref CameraFraming finder, SceneObject one) =>
        finder.Add(one.Transform.Position - Rig.Transform.Position - new Vector3(0, 0, VisualSize.Of(one).Girth),
            default);

    /// <summary>Adds heroes to those whom a close-up of a boss shows.</summary>
    void AddHeroes(List<SceneObject> list, Predicate<SceneObject> isWanted)
    {
        using var heroes = Loop.RentList<SceneObject>();
        BattleContext.Units.GetBlueTeam(false, heroes);
        foreach (var hero in heroes)
            if (isWanted(hero) && !list.Contains(hero)) list.Add(hero);
    }

    /// <summary>Whether the middle of a unit is within the left and the right edge of the present close-up.</summary>
    bool IsInPicture(SceneObject unit)
    {
        var (left, right) = FindEdges(CameraManager.PlaceOf(unit));
        return left.High < 0 && right.Low > 0;
    }

    /// <summary>Whether a hero or an ally has died, and doesn't lie still yet.</summary>
    internal static bool IsFallingHero(SceneObject unit) =>
        unit.Get<StageUnitStatus>() is { } status && status.isDie() && Unit.isHeroDirectionKind(status.getUnit().kind)
            && FindFallClip(unit) is { } fall && fall.Time < fall.Length;

    static Vector3 GetTopOfHead(SceneObject one) => one.Get<Figure>()?.TopOfHead ?? one.Transform.Position;

    /// <summary>Returns the camera position and field of view for a close-up of a unit of any height.</summary>
    public (Vector3 Position, float FieldOfView) CloseUpOf(SceneObject unit)
    {
        const float AimHeight = 0.44f; // Height at which the camera aims, as a share of the unit's height.
        const float HeightShare = 0.5f; // Share of the picture's height that the unit takes up.
        float height = MathF.Max(2, VisualSize.Of(unit).Height);
        var ahead = Vector3.Transform(Vector3.UnitZ, Rig.defaultCameraRot);
        float distance = (Rig.defaultCameraPos.Y - height * AimHeight) / -ahead.Y;
        return (unit.Transform.Position - Rig.Transform.Position - ahead * distance,
            MathF.Atan(height / HeightShare / 2 / distance) * (360 / MathF.PI));
    }

    /// <summary>
    /// Moves the camera to the side, so that a unit that is in the middle of the picture appears beside the text of a
    /// story.
    /// </summary>
    Vector3 LeaveRoomForText(Vector3 place, SceneObject unit, float fieldOfView)
    {
        if (BattleContext.Field.stageEvent is not { SpeaksDuringFight: true, talkevent: { } text })
            return place;
        var ahead = Vector3.Transform(Vector3.UnitZ, Rig.defaultCameraRot);
        float distance = Vector3.Dot(unit.Transform.Position - Rig.Transform.Position - place, ahead);
        var screen = Interface.Get(Loop).Size;
        float halfWidth = distance * MathF.Tan(fieldOfView * (MathF.PI / 360)) * screen.X / screen.Y;
        return place
            - Vector3.Transform(Vector3.UnitX, Rig.defaultCameraRot) * (text.FindMiddleOfFreePart() * halfWidth);
    }

    static ClipState? FindFallClip(SceneObject one) =>
        one.ActiveInScene && one.Get<StageAnimationHandler>()?.Clips.Death is { On: true } death ? death : null;
}
