namespace Fablemarch.Battle;

// Follows the heroes from one section of a stage to the next, and shows where enemies enter.
public partial class DynamicCameraManager
{
    /// <summary>Seconds before the entrance of the next enemies at which the camera begins to move back.</summary>
    const float PullBackSeconds = 1.7f;

    /// <summary>
    /// Seconds by which enemies may enter later than the first one, so that the camera moves back for all of them at
    /// once.
    /// </summary>
    const float LaterSeconds = 0.6f;

    /// <summary>
    /// Largest width in metres of the area that the camera shows when the enemies of the next fight enter, unless the
    /// heroes stand far apart.
    /// </summary>
    const float FirstWidth = 14;

    /// <summary>
    /// Shortest and longest distance in front of the first hero up to which the camera then shows enemies.
    /// </summary>
    const float ShortestReach = 6, LongestReach = 11;

    /// <summary>Quickness per second with which the camera follows walking heroes.</summary>
    const float Quickness = 10;

    /// <summary>Quickness per second with which the camera moves before a fight.</summary>
    protected const float CalmQuickness = 2.5f;

    readonly List<SceneObject> entering = [];
    int walkFrame; // Number of the last frame in which the camera has followed walking heroes.
    bool isShortWalk;
    int companyFrame; // Number of the last frame in which the camera has shown the heroes from near.
    float pulledBack; // Share of the way back from the heroes to the view of the next fight.
    int driftFrame; // Number of the last frame in which the camera has drifted.
    Vector3 drift; // Speed of the camera in that frame, in metres per second.
    (float Left, float Right)? room; // Part of the screen beside the last speaker of the opening scene.
    // Metres in front of the first hero up to which the camera shows enemies. The largest number if it shows all.
    float reach = float.MaxValue;
    float firstHero; // Position of the first hero along the x axis, in the world.
    Vector3 walkers, walkingSpeed; // Middle of the walking heroes in the world, and its smoothed speed.

    internal override void ScrollTo(Vector3 place)
    {
        var step = place - Transform.Position;
        base.ScrollTo(place);
        // The heroes are slower than the rig. The camera follows them by itself.
        if (Loop.View.HasWindow && cameraMode == CAMERA_MODE.CAMERA_MODE_WAVE && FollowsFight && !Flights.IsFlying)
            View = View with { Position = View.Position - step };
    }

    protected override float FarthestEnemy =>
        MathF.Min(base.FarthestEnemy, firstHero + reach - Transform.Position.X);

    /// <summary>Whether the heroes rest between two waves.</summary>
    static bool IsInterlude =>
        BattleContext.Field.Object.Get<Interlude>() is { IsOn: true } && BattleContext.Units.SecondsToNextEnemy > 0;

    /// <summary>
    /// Shows the heroes from near while they walk to the next section, and moves back before they arrive.
    /// </summary>
    protected void updateMainCameraWave()
    {
        const float Ahead = 1.2f; // Metres by which the camera looks ahead of the middle of the heroes.
        const float LeastSeconds = 1.3f; // Shortest walk for which the camera comes nearer.
        bool isNew = Clock.Frame > walkFrame + 1;
        walkFrame = Clock.Frame;
        if (isNew) isShortWalk = BattleContext.Units.SecondsToNextEnemy < LeastSeconds;
        ShowCompany(Ahead, isShortWalk);
    }

    /// <summary>
    /// Shows all heroes from near. Before the next enemies enter, moves slowly to a view that shows their places, too.
    /// </summary>
    /// <param name="ahead">Metres by which the camera looks to the right of their middle.</param>
    /// <param name="keepsDistance">Whether the camera doesn't come nearer than it is.</param>
    void ShowCompany(float ahead, bool keepsDistance = false)
    {
        const float NearAt = 12; // Smallest distance in metres between the camera and the middle of the heroes.
        const float Room = 1.9f; // Factor for the width of each hero, because they swing their arms and weapons.
        const float ReturningQuickness = 4; // Instead of Quickness, on the way back from a close-up.
        const float Near = 0.8f; // Distance in metres at which the camera has returned.
        var finder = FrameFight(defaultCameraFov);
        var (low, high) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var walker in resourcemanager!.unitController.GetMoveUnits(all))
        {
            if (walker == straggler) continue;
            Show(ref finder, walker, across: Room);
            var place = PlaceOf(walker);
            (low, high) = (Vector3.Min(low, place), Vector3.Max(high, place));
        }
        if (low.X > high.X) return;
        foreach (var unit in FindFallen()) Show(ref finder, unit);
        firstHero = high.X;
        reach = Math.Clamp(FirstWidth - (high.X - low.X), ShortestReach, LongestReach);
        var middle = (low + high) / 2;
        UpdateWalk(middle);
        middle -= Transform.Position;
        float back = PullBack();
        float distance = keepsDistance || back >= 1 ? Vector3.Dot(middle - View.Position, ViewForward) : NearAt;
        var near = middle + new Vector3(ahead, 0, 0) - ViewForward * MathF.Max(NearAt, distance);
        var goal = finder.Nearest(near, isCentred: true);
        // On the way back, all heroes stay in the picture.
        if (back > 0) goal = finder.Nearest(Vector3.Lerp(goal, FindNextFight(near), back));
        isReturning &= Vector3.Distance(goal, View.Position) > Near;
        float quickness = isReturning ? ReturningQuickness : Quickness;
        // Without this addition, the camera would be late behind walking heroes.
        DriftTo(goal + walkingSpeed * (2 / quickness), quickness);
        pace = 0; // The camera then follows the fight softly.
    }

    /// <summary>
    /// Returns how far the camera has moved back from the heroes to the view of the next fight: from 0 to 1.
    /// </summary>
    float PullBack()
    {
        const float LeastSeconds = 1.2f; // Time for the whole movement if the enemies enter sooner than expected.
        if (Clock.Frame > companyFrame + 1) pulledBack = 0;
        companyFrame = Clock.Frame;
        float goal = 1 - BattleContext.Units.SecondsToNextEnemy / PullBackSeconds;
        if (goal > pulledBack) pulledBack = EffectMath.Approach(pulledBack, goal, Clock.RealDelta / LeastSeconds);
        return Ease.Soft.At(pulledBack);
    }

    /// <summary>Returns the position that shows the heroes and the next enemies when these enter.</summary>
    /// <param name="near">Position that shows the heroes from near.</param>
    Vector3 FindNextFight(Vector3 near)
    {
        float secondsLeft = BattleContext.Units.SecondsToNextEnemy;
        if (secondsLeft > PullBackSeconds) secondsLeft = 0; // All of them have entered.
        // The calculation moves the enemies towards the heroes, and then the camera by the way that these still walk.
        var way = walkingSpeed * secondsLeft;
        var finder = FrameFight(defaultCameraFov);
        foreach (var walker in all) if (walker != straggler) Show(ref finder, walker);
        ShowEntrances(ref finder, secondsLeft + LaterSeconds, way);
        return finder.Nearest(near, isCentred: true) + way;
    }

    /// <summary>Whether no enemy is there, and none will enter soon.</summary>
    protected bool IsBeforeEnemies
    {
        get
        {
            const float Soon = 0.4f; // Seconds.
            var units = resourcemanager!.unitController;
            return units.SecondsToNextEnemy > Soon
                && units.GetCast(all).TrueForAll(static unit => unit.Get<StageAIHandler>()?.IsRedTeam() != true);
        }
    }

    /// <summary>
    /// Moves the camera close to the heroes and the actors of the opening scene. During a dialogue, it keeps them clear
    /// of the talk box and of the speaker's picture.
    /// </summary>
    /// <returns>False if no unit has entered yet.</returns>
    protected bool ShowOpening()
    {
        const float NearAt = 11; // Smallest distance in metres between the camera and the middle of the company.
        var story = resourcemanager!.stageEvent!;
        resourcemanager.unitController.GetMoveUnits(all);
        story.AddActorsOfOpening(all);
        room = story.talkevent?.FindRoomBesideSpeaker() ?? room;
        var (left, right) = room ?? (1, 1);
        var finder = new CameraFraming(defaultCameraRot, defaultCameraFov, ShapeOfPicture,
            room == null ? CameraFraming.AboveFloor : CameraFraming.AboveWords, CameraFraming.BelowNames,
            MathF.Min(left, CameraFraming.UsableHalfWidth), MathF.Min(right, CameraFraming.UsableHalfWidth));
        var (low, high) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var unit in all)
        {
            if (story.IsLeaving(unit)) continue;
            Show(ref finder, unit);
            var place = PlaceOf(unit);
            (low, high) = (Vector3.Min(low, place), Vector3.Max(high, place));
        }
        if (low.X > high.X) return false;
        // The camera makes room for the upper half of those who walk past the others, but doesn't follow them.
        foreach (var unit in all)
        {
            if (!story.IsLeaving(unit)) continue;
            var place = PlaceOf(unit);
            place.X = Math.Clamp(place.X, low.X, high.X);
            var (girth, height) = VisualSize.Of(unit);
            finder.Add(place - Transform.Position + new Vector3(0, height / 2, 0), new(girth, height / 2));
        }
        var near = (low + high) / 2 - Transform.Position - ViewForward * NearAt;
        DriftTo(finder.Nearest(near, isCentred: true), CalmQuickness);
        return true;
    }

    /// <summary>Moves the camera softly, also when the goal jumps because an enemy enters.</summary>
    protected void DriftTo(Vector3 goal, float quickness = Quickness)
    {
        if (Clock.Frame > driftFrame + 1) drift = Vector3.Zero;
        driftFrame = Clock.Frame;
        float seconds = Clock.RealDelta;
        var place = Spring.Follow(View.Position, goal, ref drift, quickness, seconds);
        float fieldOfView = float.Lerp(defaultCameraFov, View.FieldOfView, MathF.Exp(-quickness * seconds));
        View = Calm(new(place, fieldOfView));
    }

    /// <summary>
    /// Lets the camera show enemies who are farther away. Most have come nearer by then, so that the units don't become
    /// small at the beginning of a fight.
    /// </summary>
    void ExtendReach()
    {
        const float MetresPerSecond = 3, Whole = 24; // Whole: length of a section.
        if (reach > Whole) return;
        reach += MetresPerSecond * Clock.RealDelta;
        if (reach > Whole) reach = float.MaxValue;
        float first = float.MinValue;
        foreach (var hero in resourcemanager!.unitController.GetMoveUnits(all))
            first = MathF.Max(first, hero.Transform.Position.X);
        if (first > float.MinValue) firstHero = first;
    }

    /// <summary>Updates the speed of the walking heroes.</summary>
    void UpdateWalk(Vector3 middle)
    {
        const float Fastest = 8; // Largest speed in metres a second. The middle jumps if a hero leaves.
        const float Change = 0.15f; // Share of the change in each frame.
        var speed = Clock.Delta > 0 ? (middle - walkers) / Clock.Delta : Vector3.Zero;
        if (speed.Length() > Fastest) speed = walkingSpeed;
        walkingSpeed = Vector3.Lerp(walkingSpeed, speed, Glide(Change));
        walkers = middle;
    }

    /// <summary>
    /// Makes the camera show the places at which enemies are entering, or will do so within some seconds.
    /// </summary>
    /// <param name="way">Way by which the places count as nearer.</param>
    void ShowEntrances(ref CameraFraming finder, float seconds = 0, Vector3 way = default)
    {
        const float Edge = 2; // Metres between the end of the section and the last place that the camera shows.
        if (BattleContext.Controller is not { isStart: true, isOver: false } course) return;
        float end = course.GetWaveStartPosX() + course.waveLength * (course.isScroll ? 2 : 1) - Edge;
        resourcemanager!.unitController.GetEntering(seconds, entering);
        foreach (var foe in entering)
        {
            var place = foe.Get<StageAIHandler>()!.Spawn.Landing;
            place.X = MathF.Min(place.X, end);
            place -= way;
            place.X = MathF.Min(place.X, firstHero + reach);
            finder.Add(place - Transform.Position, VisualSize.Of(foe));
        }
    }
}
