namespace Fablemarch.Battle;

/// <summary>
/// Shows an actor who speaks in a story scene. After the battle, the heroes stand beside the actor. The camera is near
/// during the actor's words, and shows all heroes during those of others.
/// </summary>
sealed class CameraTalk : CameraFeature
{
    /// <summary>
    /// Lowest, Highest: limits for the height above a speaking unit's feet at which the camera looks. The lower part of
    /// the picture is left for the text. UsualHeight: height of a speaker who is shown with the whole field of view.
    /// Closest: least share of it, for small ones.
    /// </summary>
    const float Lowest = 0.8f, Highest = 2, UsualHeight = 2.6f, Closest = 0.6f;

    /// <summary>
    /// Factor by which the field of view may be wider after the battle, so that the heroes beside the speaker aren't
    /// cut off.
    /// </summary>
    const float WithHeroes = 1.7f;

    CameraManager.CameraHold? listening;
    Coroutine? following;
    CameraView start; // To which the camera returns.
    // Heroes beside the actor who are always shown. They are the same until the scene ends.
    readonly List<SceneObject> neighbours = new(2);
    SceneObject? actor; // Actor in the middle of the scene after the battle.
    bool isNear; // Whether the camera shows only those who stand beside the actor.
    CameraView from, goal; // Views between which the camera moves after the battle.
    Quaternion turned; // Direction of the camera at the beginning of this movement.
    float moved, approaching; // Seconds since this movement began, and since the camera began to approach slowly.

    /// <summary>Whether the camera shows an actor who speaks.</summary>
    public bool IsListening => listening != null;

    /// <summary>
    /// Coroutine that moves the camera to a speaking unit. It stays there until <see cref="ZoomOut"/> is called.
    /// </summary>
    /// <param name="seconds">Time for which it follows the unit, and after the battle also the heroes who run to both
    /// sides. At least 1.</param>
    public IEnumerator<Wait> ZoomIn(SceneObject unit, float seconds)
    {
        following?.Stop();
        if (listening == null)
        {
            listening = Rig.Hold();
            isNear = true;
            approaching = 0;
            neighbours.Clear();
        }
        start = from = Rig.View;
        turned = Rig.mainCamera.Transform.Rotation;
        actor = unit;
        moved = 0;
        for (float time = 0; time < seconds && unit != null; time += Clock.Delta)
        {
            if (BattleContext.IsOver)
            {
                // In each frame, because the heroes may still be running. The view jumps when the body disappears.
                var view = FrameWithHeroes(unit);
                goal = time == 0 ? view : CameraView.Lerp(goal, view, Rig.Glide(0.2f));
                Move();
            }
            else
            {
                Rig.Fly((from, turned), FrameBeforeFight(unit), Ease.Soft.At(MathF.Min(1, time)));
            }
            yield return Wait.Frame;
        }
        if (BattleContext.IsOver) following = Start(Follow());
    }

    /// <summary>
    /// Called for each new text after the battle. Moves the camera nearer if its speaker stands in the scene, otherwise
    /// back.
    /// </summary>
    public void Attend(bool isActor)
    {
        if (!IsListening || actor == null) return;
        if (isNear != isActor) approaching = 0;
        isNear = isActor;
        from = Rig.View;
        moved = 0;
        goal = FrameWithHeroes(actor);
    }

    IEnumerator<Wait> Follow()
    {
        while (IsListening)
        {
            Move(); // Also in the first frame. Otherwise the camera would jump back for it.
            yield return Wait.Frame;
        }
    }

    /// <summary>Moves the camera to its goal, and then slowly nearer, so that the picture never stands still.</summary>
    void Move()
    {
        const float Seconds = 1.8f; // Duration of the movement to the goal.
        // Factors for the field of view at the end of the slow movement, and additional share at its beginning, which
        // shrinks to a third in DriftSeconds.
        const float Near = 0.92f, Far = 1, Drift = 0.14f, DriftSeconds = 7;
        (moved, approaching) = (moved + Clock.Delta, approaching + Clock.Delta);
        float closeness = (isNear ? Near : Far) + Drift * MathF.Exp(-approaching / DriftSeconds);
        var view = goal with { FieldOfView = goal.FieldOfView * closeness };
        Rig.View = CameraView.Lerp(from, view, Ease.Soft.At(MathF.Min(1, moved / Seconds)));
    }

    /// <summary>Returns the field of view in which an actor fills half the height of the picture.</summary>
    float FindView(float height) => MathF.Atan(height / Rig.ZoomInDistance) * (360 / MathF.PI);

    /// <summary>Returns the view of an actor who stands alone before the fight.</summary>
    (CameraView View, Quaternion Turn) FrameBeforeFight(SceneObject unit)
    {
        const float Factor = 0.75f; // For the field of view.
        const float ClosestAlone = 0.45f; // Instead of Closest. Hides those who stand beside a small actor.
        const float HighestFloor = 0.66f; // Units that stand behind the actor are above its head.
        var view = FrameAlone(unit, ClosestAlone);
        view = view with { FieldOfView = view.FieldOfView * Factor };
        bool isOnGround = unit.Transform.Position.Y < 1;
        return isOnGround ? Rig.ShowScenery(view, unit, HighestFloor) : (view, Rig.defaultCameraRot);
    }

    CameraView FrameAlone(SceneObject unit, float closest = Closest)
    {
        float height = VisualSize.Of(unit).Height;
        var aim = new Vector3(0, Math.Clamp(height / 2, Lowest, Highest), 0);
        var place = unit.Transform.Position + aim - Transform.Position
            - Rig.ViewForward * Rig.ZoomInDistance;
        return new(place, Rig.zoomInCameraFov * Math.Clamp(height / UsualHeight, closest, 1));
    }

    /// <summary>
    /// Finds the view in which the actor, the heroes and the body of the boss are visible above the text. It contains
    /// only two heroes if the camera is near. Otherwise, heroes who are farther away may lie outside of the picture if
    /// the actor then appears clearly larger.
    /// </summary>
    CameraView FrameWithHeroes(SceneObject speaker)
    {
        const int MinHeroes = 2; // Number of heroes beside the speaker who are always shown.
        // Share of the speaker's height on the screen that must remain when more heroes are shown.
        const float MinHeightShare = 0.5f;
        // Heroes who are so many times taller than the speaker are shown last, as if they stood so far away.
        const float TooTall = 1.6f, Last = 100;
        // Height above the ground from which heroes aren't shown below the speaker, who would be tiny then.
        const float OutOfReach = 2;
        var (start, narrowest) = FrameAlone(speaker);
        if (speaker.Transform.Position.Y > OutOfReach) return Show([speaker], new(start, narrowest));
        if (isNear) narrowest = MathF.Min(narrowest, FindView(FindHeight(speaker)));
        float middle = BattleContext.Controller!.Ending.Guests.Append(speaker)
            .Average(static actor => actor.Transform.Position.X);
        using var heroes = Loop.RentList<SceneObject>();
        BattleContext.Units.GetBlueTeam(false, heroes);
        heroes.RemoveAll(static hero => hero is not { Destroyed: false, ActiveInScene: true });
        heroes.Sort((one, other) => FindDistance(one).CompareTo(FindDistance(other)));
        if (neighbours.Count < MinHeroes)
            neighbours.AddRange(heroes.Except(neighbours).Take(MinHeroes - neighbours.Count).ToArray());
        float enough = FrameSpeaker(speaker, heroes.Take(MinHeroes), start, narrowest).Height * MinHeightShare;
        for (int count = isNear ? Math.Min(MinHeroes, heroes.Count) : heroes.Count; ; count--)
        {
            var (place, fieldOfView, height) = FrameSpeaker(speaker, heroes.Take(count), start, narrowest);
            if (height >= enough || count <= MinHeroes)
                return Show([.. heroes.Take(count), speaker], new(place, fieldOfView));
        }

        CameraView Show(List<SceneObject> cast, CameraView view)
        {
            Rig.CloseUps.SetCast(cast, view);
            Rig.CloseUps.IsDrifting = true; // Those who aren't shown stay outside of the wider picture, too.
            return view;
        }

        // Neighbours have negative distances, in their order.
        float FindDistance(SceneObject hero)
        {
            if (neighbours.Contains(hero)) return neighbours.IndexOf(hero) - MinHeroes;
            bool isTooTall = VisualSize.Of(hero).Height > VisualSize.Of(speaker).Height * TooTall;
            return MathF.Abs(CameraManager.PlaceOf(hero).X - middle) + (isTooTall ? Last : 0);
        }
    }

    /// <summary>
    /// Returns the height of an actor, who may sit. One who is still unfolding counts as tall as it will be.
    /// </summary>
    static float FindHeight(SceneObject actor)
    {
        bool stands = actor.Get<ClipPlayer>() is not { } clips || clips.IsPlaying("idle") || clips.IsPlaying("listen");
        return stands || actor.Get<Figure>() is not { } figure
            ? VisualSize.Of(actor).Height
            : figure.MeasurePose().High.Y - actor.Transform.Position.Y;
    }

    /// <summary>
    /// Finds the camera position and field of view that show a speaker with the given heroes and all other actors above
    /// the text.
    /// </summary>
    /// <returns>Also the height of the speaker as a share of the picture's height.</returns>
    (Vector3 Place, float FieldOfView, float Height) FrameSpeaker(SceneObject speaker, IEnumerable<SceneObject> heroes,
        Vector3 start, float fieldOfView)
    {
        const float WideningStep = 1.05f; // Factor by which the field of view grows with each attempt.
        const float PositionTolerance = 0.01f; // Distance in metres by which the camera may stand behind its start.
        // Distance in metres by which the camera may move back. From farther away, fog would cover the scene, and the
        // ground would end in the picture.
        const float MaxRetreat = 4;
        using var seen = Loop.RentList<SceneObject>();
        seen.AddRange(heroes);
        if (BattleContext.Field.stageEvent is { } stage) stage.AddActors(seen);
        if (!seen.Contains(speaker)) seen.Add(speaker);
        var feet = speaker.Transform.Position - Transform.Position;
        // With a flame or a feather on the hat.
        var crest = new VisualSize(0, speaker.Get<Figure>()?.MeasurePose().High.Y - speaker.Transform.Position.Y ?? 0);
        // The body of the boss disappears shortly before the speaker gets up.
        var body = BattleContext.Units.boss is { ActiveInScene: true } boss
            && boss.Get<Figure>() is { Enabled: true } figure ? figure.MeasurePose()
            : ((Vector3, Vector3)?)null;
        // Distance in metres by which the camera may rise, so that there is no empty floor below the units.
        const float Rise = 2;
        Vector3 ahead = Rig.ViewForward, above = Rig.ViewUp * Rise;
        for (float widest = fieldOfView * WithHeroes; ; fieldOfView *= WideningStep)
        {
            var finder = Rig.CreateFraming(fieldOfView, isNear ? CameraFraming.AboveWords : CameraFraming.AboveSpeaker,
                CameraFraming.BelowEdge);
            finder.Add(feet, crest);
            if (body is var (low, high)) finder.AddBox(low - Transform.Position, high - Transform.Position);
            foreach (var one in seen) if (one is { Destroyed: false, ActiveInScene: true }) ShowWhole(ref finder, one);
            var eye = finder.Nearest(start + above);
            float retreat = Vector3.Dot(start - eye, ahead);
            if (retreat >= PositionTolerance && fieldOfView < (retreat > MaxRetreat ? Rig.maxHeroCameraFov : widest))
                continue;
            float pictured = 2 * MathF.Tan(fieldOfView * (MathF.PI / 360)) * Vector3.Dot(feet - eye, ahead);
            // A speaker that is still unfolding counts as tall as it will be. Otherwise the camera would come close for
            // a moment.
            return (eye, fieldOfView, MathF.Max(crest.Height, VisualSize.Of(speaker).Height) / pictured);
        }
    }

    /// <summary>
    /// Makes the picture show a unit with everything that it holds, and the ground in front of its feet, which a broad
    /// body covers.
    /// </summary>
    void ShowWhole(ref CameraFraming finder, SceneObject unit)
    {
        Rig.Show(ref finder, unit, isWhole: true);
        var place = CameraManager.PlaceOf(unit) - Transform.Position;
        var (left, right) = VisualSize.ReachOf(unit);
        float front = VisualSize.Of(unit).Girth / 2;
        finder.AddBox(place - new Vector3(left, 0, front), place + new Vector3(right, 0, 0));
    }

    /// <summary>Coroutine that moves the camera back to where it was, and lets it follow the fight again.</summary>
    public IEnumerator<Wait> ZoomOut()
    {
        following?.Stop();
        (from, turned) = (Rig.View, Rig.mainCamera.Transform.Rotation);
        for (float time = 0; time < 1; time += Clock.Delta)
        {
            Rig.Fly((from, turned), (start, Rig.defaultCameraRot), Ease.Soft.At(time));
            yield return Wait.Frame;
        }
        StopListening();
    }

    /// <summary>
    /// Lets the camera follow the fight again after <see cref="ZoomIn"/>, without moving it back first.
    /// </summary>
    public void StopListening()
    {
        following?.Stop();
        listening?.Dispose();
        listening = null;
    }
}
