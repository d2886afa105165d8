namespace Fablemarch.Battle;

/// <summary>What one would show a friend: a boss enters, falls under the last blow, and those who have won turn to the spectator.</summary>
public sealed class CameraCloseUps : CameraFeature
{
    /// <summary>How long the fall of a last boss is seen, and any other: somebody still fights, or those who have won
    /// a match want to be seen. In real seconds.</summary>
    const float LastFall = 2.8f, PassingFall = 2, MatchFall = 1.2f;

    /// <summary>After an ending time goes slowly: the last one is seen until he has lain for so long and is gone, unless he never does.</summary>
    const float Lain = 0.5f, LongestFall = 6;

    /// <summary>By then the camera is with him. Afterwards it only drifts nearer, however suddenly he collapses.</summary>
    const float Arriving = 1;

    const float BowTime = 2;

    /// <summary>How long somebody is seen who does what only he does: until he has drawn breath.</summary>
    const float LowHealthSkillTime = 0.7f;

    /// <summary>So a boss stands who shows himself: still half turned to the heroes.</summary>
    const float TowardsSpectator = 205;

    /// <summary>Shares of the closest view.</summary>
    const float FallView = 0.55f, BowView = 0.55f, DeedView = 0.7f, FarBowView = 0.3f;

    /// <summary>Who is smaller than that is seen from nearer, up to a limit.</summary>
    const float LargeBoss = 3.4f, SmallBoss = 0.6f;

    /// <summary>Whoever cheers jumps and throws up his arms, so much above and beside himself.</summary>
    const float Cheering = 1.3f;

    /// <summary>So much of his height is seen round the head of who falls: more room above him would push him behind the heroes' cards.</summary>
    const float HeadRoom = 0.2f;

    /// <summary>Who struck from further away is not worth a picture of the lawn between them.</summary>
    const float FarStriker = 5;

    /// <summary>Who has struck is seen for as long as he stands there: the camera does not run after him.</summary>
    const float Stays = 1.5f;

    readonly PooledCoroutine<SceneObject> watching;
    Coroutine? fall, deed, bow;
    CameraManager.CameraHold? film;
    int cullmask;

    public CameraCloseUps() => watching = new(Watch);

    bool IsWatchingFall => fall is { Ended: false };

    /// <summary>Whoever was the enemy until now has the picture to himself, with the one who struck him down.</summary>
    public void ShowFall(SceneObject boss, SceneObject? striker)
    {
        if (Rig.isFix || IsWatchingFall) return;
        deed?.Stop();
        bool isNear = striker is { Destroyed: false } && Vector3.Distance(striker.Transform.Position, boss.Transform.Position) < FarStriker;
        fall = Start(Fall(isNear ? [boss, striker!] : [boss]));
    }

    /// <summary>He alone, as large as when he came; what he does to the others is seen from where the fight is.</summary>
    public void ShowLowHealthSkill(SceneObject doer)
    {
        if (!Rig.isFix && !IsWatchingFall) deed = Start(watching.With(doer));
    }

    /// <summary>The camera comes as close as it can, and they turn to it; a fall that is still seen comes first.</summary>
    public void ShowWinners(List<SceneObject> winners)
    {
        var heroes = winners.FindAll(winner => winner is { Destroyed: false, ActiveInScene: true });
        bow?.Stop();
        if (heroes.Count > 0) bow = Start(FollowVictoryCheer(heroes));
    }

    IEnumerator<Wait> Fall(List<SceneObject> seen)
    {
        using var hold = Rig.Hold();
        var boss = seen[0];
        var stood = seen[^1].Transform.Position;
        float narrowest = FallView * Math.Clamp(VisualSize.Of(boss).Height / LargeBoss, SmallBoss, 1); // Before he is shut.
        ShowAlone(true);
        try
        {
            for (float t = 0, end = BattleMode.Current.IsDuel ? MatchFall : PassingFall; t < end; t += Clock.RealDelta)
            {
                if (BattleContext.IsOver && !BattleMode.Current.IsDuel)
                    end = MathF.Max(end, IsFalling(boss) ? Math.Clamp(t + Lain, LastFall, LongestFall) : LastFall);
                for (int i = seen.Count - 1; i >= 0; i--)
                    if (seen[i] is not { Destroyed: false, ActiveInScene: true }
                        || seen[i] != boss && Vector3.Distance(seen[i].Transform.Position, stood) > Stays)
                        seen.RemoveAt(i);
                if (seen.Count > 0) ComeClose(seen, FallView, narrowest, t < Arriving ? 0.14f : 0.015f);
                yield return Wait.Frame;
            }
        }
        finally
        {
            ShowAlone(false);
        }
    }

    /// <summary>Nothing is written over who falls, and nothing stands still before him while the battle all but does.</summary>
    void ShowAlone(bool on)
    {
        Loop.View.FlashesPass = on;
        if (Loop.Scenes.Get<BattleLabelLayout>() is { } layout) layout.IsHushed = on;
    }

    static ClipState? FallOf(SceneObject one) => one.Get<StageAnimationHandler>()?.Clips.Death is { On: true } death ? death : null;

    static bool IsFalling(SceneObject one) => one is { Destroyed: false, ActiveInScene: true } && FallOf(one) is { } death && death.Time < death.Length;

    IEnumerable<Wait> Watch(CoroutineArguments<SceneObject> doer)
    {
        using var hold = Rig.Hold();
        for (float t = 0; t < LowHealthSkillTime && doer.Value != null; t += Clock.RealDelta)
        {
            var (place, view) = CloseUpOf(doer.Value);
            Rig.Approach(place with { Y = Rig.defaultCameraPos.Y }, MathF.Max(view * 1.15f, Rig.minHeroCameraFov * DeedView), Rig.Glide(0.2f));
            yield return Wait.Frame;
        }
    }

    /// <summary>Goes with them while they run together, and has them turn where they stand.</summary>
    IEnumerator<Wait> FollowVictoryCheer(List<SceneObject> heroes)
    {
        Vector3[] stood = [.. heroes.Select(hero => hero.Transform.Position)];
        using var hold = Rig.Hold();
        for (float stand = 0; stand < BowTime && heroes.TrueForAll(static hero => hero != null);)
        {
            bool isOnTheWay = false;
            if (!Rig.isFix && !IsWatchingFall) ComeClose(heroes, BowView, FarBowView, 0.1f, Cheering);
            for (int i = 0; i < stood.Length; i++)
            {
                var hero = heroes[i].Transform;
                if (hero.Position == stood[i]) hero.Rotation = Quaternion.Slerp(hero.Rotation, Angles.Yaw(180), Rig.Glide(0.3f));
                else isOnTheWay = true;
                stood[i] = hero.Position;
            }
            if (!isOnTheWay) stand += Clock.Delta;
            yield return Wait.Frame;
        }
        Rig.cameraNotUpdate = false; // The result lies over the whole field.
    }

    /// <param name="closeness">The share of the closest view from which it goes on to one in which they fill the picture.</param>
    /// <param name="narrowest">No nearer than that.</param>
    void ComeClose(List<SceneObject> seen, float closeness, float narrowest, float step, float liveliness = 1)
    {
        const float Wider = 1.15f, Farthest = 1.4f, Touching = 0.01f;
        var (ahead, least, most) = (Vector3.Transform(Vector3.UnitZ, Rig.defaultCameraRot), new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var one in seen)
        {
            (least, most) = (Vector3.Min(least, one.Transform.Position), Vector3.Max(most, one.Transform.Position));
            most.Y = MathF.Max(most.Y, FallOf(one) == null ? one.Transform.Position.Y + VisualSize.Of(one).Height : CrownOf(one).Y); // Whoever jumps rocks nothing.
        }
        var middle = new Vector3((least.X + most.X) / 2, most.Y / 2, least.Z) - Rig.Transform.Position;
        float view = Rig.minHeroCameraFov * closeness;
        var start = middle + ahead * ((Rig.defaultCameraPos.Y - middle.Y) / ahead.Y);
        var place = Seen(view).Nearest(start);
        // Who is small, or far away as in a wide arena, still fills the picture.
        while (Vector3.Dot(start - place, ahead) < Touching && view > Rig.minHeroCameraFov * narrowest) place = Seen(view /= Wider).Nearest(start);
        // From further away they would be pale with the air between: who stand far apart are seen through a wider lens.
        while (place.Y > Rig.defaultCameraPos.Y * Farthest && view < Rig.maxHeroCameraFov) place = Seen(view *= Wider).Nearest(start);
        Rig.Approach(place, view, Rig.Glide(step));
        Rig.CatchUp(Seen(Rig.mainCamera.FieldOfView));

        CameraFraming Seen(float view)
        {
            var finder = Rig.Finder(view);
            foreach (var one in seen)
                if (FallOf(one) == null) Rig.Show(ref finder, one, liveliness, liveliness, isWhole: true);
                else ShowFalling(ref finder, one);
            return finder;
        }
    }

    /// <summary>From his feet to his hat, wherever that is by now.</summary>
    void ShowFalling(ref CameraFraming finder, SceneObject one)
    {
        var (girth, height) = VisualSize.Of(one);
        float room = MathF.Max(girth / 2, height * HeadRoom);
        Rig.Show(ref finder, one, up: HeadRoom, isWhole: true);
        finder.Add(CrownOf(one) - Rig.Transform.Position - new Vector3(0, room, 0), new(room, room));
        finder.Add(one.Transform.Position - Rig.Transform.Position - new Vector3(0, 0, girth), default); // Who is round lies there as well.
    }

    static Vector3 CrownOf(SceneObject one) => one.Get<Figure>()?.TopOfHead ?? one.Transform.Position;

    /// <summary>From where, at the default height, somebody fills the picture between the title and his banner, however tall he is.</summary>
    public (Vector3 Position, float FieldOfView) CloseUpOf(SceneObject unit)
    {
        const float Middle = 0.44f, Fills = 0.5f;
        float height = MathF.Max(2, VisualSize.Of(unit).Height);
        var ahead = Vector3.Transform(Vector3.UnitZ, Rig.defaultCameraRot);
        float distance = (Rig.defaultCameraPos.Y - height * Middle) / -ahead.Y;
        return (unit.Transform.Position - Rig.Transform.Position - ahead * distance, MathF.Atan(height / Fills / 2 / distance) * (360 / MathF.PI));
    }

    /// <summary>Shows a boss who enters, while the battle all but stands still. Whatever happens to him, the battle goes on afterwards.</summary>
    /// <param name="position">From the rig; its height is that of the default place.</param>
    public IEnumerator<Wait> StartBossAppearCameraAnimation(SceneObject boss, Vector3 position, float fieldOfView)
    {
        var time = BattleContext.Clock;
        Quaternion ahead = default, shown = Angles.Yaw(TowardsSpectator);
        using var hold = Rig.Hold();
        try
        {
            yield return Wait.Frame;
            if (boss == null || boss.Get<StageAnimationHandler>() is not { } actor) yield break;
            time.SetTimeType(GameTimeManager.TIME_TYPE.BOSS_TIME, true);
            float left = actor.Clips.Come?.Length ?? 2;
            ahead = boss.Transform.Rotation;
            actor.SetRotation(shown);
            actor.EntranceAnimations.Come(0);
            Perform(actor, actor.Clips.Come ?? actor.Clips.Idle);

            var eye = Rig.mainCamera.Transform;
            var (start, turn, view) = (eye.LocalPosition, eye.Rotation, Rig.mainCamera.FieldOfView);
            var goal = position with { Y = Rig.defaultCameraPos.Y };
            const float FlightTime = 1 / 3f;
            yield return Wait.Over(FlightTime, share =>
            {
                Rig.Stand(Vector3.Lerp(start, goal, share), float.Lerp(view, fieldOfView, share));
                eye.Rotation = Quaternion.Slerp(turn, Rig.defaultCameraRot, share); // The opening flight may not have turned it yet.
            }, isReal: true);
            yield return Wait.RealSeconds(MathF.Max(0, left - FlightTime));
            Perform(actor, actor.Clips.Idle);
            yield return Wait.RealSeconds(1);
            if (actor != null && actor.Clips.Move is { } move) actor.Clips.Change(move, StopMode.All, 1);
        }
        finally
        {
            if (boss != null && boss.Transform.LocalRotation == shown) boss.Transform.LocalRotation = ahead; // Else he has turned to somebody since.
            time.SetTimeType(GameTimeManager.TIME_TYPE.BOSS_TIME, false);
        }
    }

    /// <summary>Shows where a giant has lost a part; after the last one the camera rests there.</summary>
    public IEnumerator<Wait> PlayPartsDieCameraAnimation(SceneObject core)
    {
        if (Rig.isFix) yield break;
        using var hold = Rig.Hold();
        var (start, view) = (Rig.mainCamera.Transform.LocalPosition, Rig.mainCamera.FieldOfView);
        var place = core.Transform.Position - Rig.Transform.Position;
        float x = Math.Clamp(place.X, Rig.minHeroCameraX, Rig.maxHeroCameraX), z = Math.Clamp(place.Z, Rig.minHeroCameraZ, Rig.maxHeroCameraZ);
        var goal = Rig.Aim(x, x, z, z, out _);
        for (float t = 0; t < 1;)
        {
            t += Clock.RealDelta * 10 * MathF.Max(MathF.Sin(t * MathF.PI / 2), 0.1f);
            Rig.Stand(Vector3.Lerp(start, goal, MathF.Min(1, t)), float.Lerp(view, Rig.minHeroCameraFov / 2, MathF.Min(1, t)));
            yield return Wait.Frame;
        }
        yield return Wait.RealSeconds(0.2f);
    }

    /// <summary>At its own pace, however slow the battle is.</summary>
    void Perform(StageAnimationHandler actor, ClipState? clip)
    {
        if (actor != null && clip != null) actor.Clips.PlayAnew(clip, 1 / MathF.Max(Clock.Scale, GameTimeManager.GetChaindTimeScale()));
    }

    /// <summary>Gives the picture over to the film.</summary>
    public IEnumerator<Wait> playCameraChainAttack()
    {
        film ??= Rig.Hold();
        if (Rig.uiCamera != null) cullmask = Rig.uiCamera.Layers;
        if (Rig.chainCameraObject != null) Rig.chainCameraObject.Active = true;
        if (Rig.mainCamera.Object.Get<TwirlFilter>() is { } twirl) yield return Wait.For(twirl.Play());
        Rig.mainCamera.Object.Active = false;
        if (Rig.PopupCameraObject != null) Rig.PopupCameraObject.Active = false;
        if (Rig.UICameraObject != null) Rig.UICameraObject.Active = true;
        if (Rig.uiCamera == null) yield break;
        Rig.uiCamera.Layers = Loop.Layers.Mask(nameof(EffectLayerManager.LAYER.chain_attack_effect));
    }

    /// <summary>Back out of the dark.</summary>
    public IEnumerator<Wait> Untwist()
    {
        if (Rig.mainCamera.Object.Get<TwirlFilter>() is { } twirl) yield return Wait.For(twirl.Play(isBack: true));
    }

    public void stopCameraChainAttack()
    {
        Rig.mainCamera.Object.Active = true;
        if (Rig.chainCameraObject != null) Rig.chainCameraObject.Active = false;
        if (Rig.UICameraObject != null) Rig.UICameraObject.Active = true;
        if (Rig.PopupCameraObject != null) Rig.PopupCameraObject.Active = true;
        if (Rig.uiCamera != null) Rig.uiCamera.Layers = cullmask;
        film?.Dispose();
        film = null;
    }

    /// <summary>Draws back a little while everybody leaves.</summary>
    [FixedName] public IEnumerator<Wait> playExitCamera()
    {
        Rig.cameraMode = CameraManager.CAMERA_MODE.CAMERA_MODE_NONE;
        while (Rig.mainCamera.FieldOfView < 19)
        {
            Rig.mainCamera.FieldOfView += 0.07f;
            yield return Wait.Step;
        }
    }
}
