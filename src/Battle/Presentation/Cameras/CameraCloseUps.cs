namespace Fablemarch.Battle;

/// <summary>Shows close-ups during a battle: the entrance of a boss, its fall, and the winners.</summary>
public sealed partial class CameraCloseUps : CameraFeature
{
    /// <summary>
    /// LastFall: shortest time in real seconds for which the fall of a boss is shown if its death ends the battle. The
    /// others: time for a boss that dies during the battle (PassingFall), and for the last opponent in a match
    /// (MatchFall).
    /// </summary>
    const float LastFall = 2.8f, PassingFall = 2, MatchFall = 1.2f;

    /// <summary>
    /// Lain: real seconds for which a boss whose death ends the battle is still shown when it lies on the ground.
    /// LongestFall: longest time for its whole fall. UntilStory: longest time if the last story scene follows.
    /// </summary>
    const float Lain = 0.5f, LongestFall = 6, UntilStory = 10;

    /// <summary>
    /// Longest time in real seconds for which a boss is shown that has fallen while it speaks, and whose monsters still
    /// fight.
    /// </summary>
    const float LastWords = 4.5f;

    /// <summary>
    /// Real seconds in which the camera reaches the falling unit. Afterwards it follows the unit slowly.
    /// </summary>
    const float ArrivalSeconds = 1;

    /// <summary>Real seconds in which the camera draws back from a close-up at the end of a battle.</summary>
    const float LeavingSeconds = 0.8f;

    /// <summary>
    /// Share of the distance that the camera moves in each frame after it has arrived, see
    /// <see cref="CameraManager.Glide"/>.
    /// </summary>
    const float Drift = 0.025f;

    /// <summary>Seconds of the close-up at the end of a battle, after its units have stopped.</summary>
    const float FinalTime = 0.8f;

    /// <summary>
    /// The camera then approaches slowly, so that the picture never stands still: share of the field of view at the end
    /// of this movement (Nearest), and share of the way in each frame (ApproachStep).
    /// </summary>
    const float Nearest = 0.94f, ApproachStep = 0.012f;

    /// <summary>
    /// Shortest time in real seconds for the close-up of a boss that uses its skill for low health or speaks. A boss
    /// that is revived stays in the close-up for this time after it has got up.
    /// </summary>
    const float BossTime = 0.7f;

    /// <summary>
    /// Direction of a boss in its introduction, in degrees: towards the camera, and a little towards the heroes.
    /// </summary>
    const float TowardsSpectator = 205;

    /// <summary>
    /// Direction in degrees of the last boss while it falls: towards the camera and a hero at its left side (ToLeft) or
    /// right side (ToRight), from whom it falls away, or almost straight towards the camera if it sits or falls on its
    /// side (OnSide). A hat would hide the face if the head were nearer to the camera than the feet.
    /// </summary>
    const float ToLeft = 230, ToRight = 130, OnSide = 190;

    /// <summary>
    /// FallView: field of view for a fall, as a share of the narrowest one in a fight. The others: for the winners
    /// (FinalView, and at least FarFinalView if they are far away), and for a boss that uses its skill for low health
    /// or speaks (BossView).
    /// </summary>
    const float FallView = 0.55f, FinalView = 0.55f, BossView = 0.7f, FarFinalView = 0.3f;

    /// <summary>
    /// LargeBoss: height from which the fall of a boss is shown with <see cref="FallView"/>. SmallBoss: smallest share
    /// of that field of view for smaller bosses.
    /// </summary>
    const float LargeBoss = 3.4f, SmallBoss = 0.6f;

    /// <summary>
    /// Factor for the size of cheering units, because they jump and raise their arms. CheeringBriefly: the same for the
    /// hero beside a falling unit, who cheers only for a moment.
    /// </summary>
    const float Cheering = 1.3f, CheeringBriefly = 1.15f;

    /// <summary>
    /// Real seconds for which the attacker is shown with the falling boss wherever it goes, while the banner names it.
    /// </summary>
    const float AttackerSeconds = 1.8f;

    /// <summary>
    /// Largest distance to the side of the boss at which the nearest hero is shown if there is no attacker.
    /// </summary>
    const float FarHero = 7.5f;

    /// <summary>
    /// Distance that the attacker may move after the banner has gone. Beyond it, the camera no longer keeps the
    /// attacker on the screen.
    /// </summary>
    const float MaxAttackerDistance = 1.5f;

    readonly PooledCoroutine<SceneObject> watching;
    readonly List<SceneObject> shown = new(8); // Units that the camera shows in this frame.
    readonly List<SceneObject> cast = new(8);
    Coroutine? fallCloseUp, bossCloseUp, finalCloseUp;
    // Real time at which the camera has begun to draw back from a close-up at the end of a battle.
    double leaving = double.MinValue;
    (Vector3 Place, float FieldOfView) goal; // View to which the camera moves in a close-up of several units.

    public CameraCloseUps() => watching = new(Watch);

    /// <summary>
    /// Whether the camera has nearly arrived at the view of the present close-up, and moves slowly now.
    /// </summary>
    internal bool IsDrifting { get; set; }

    /// <summary>Whether the camera shows the fall of a boss or of the last opponent.</summary>
    public bool IsWatchingFall => fallCloseUp is { Ended: false };

    /// <summary>
    /// Whether the title and the hero cards have left the picture, so that a falling unit can fill it.
    /// </summary>
    internal static bool IsFreeOfDisplay =>
        BattleContext.IsOver && BattleContext.Display?.IsDisplayShown == false;

    /// <summary>The boss or last opponent whose fall the camera shows. Null if it shows none.</summary>
    public SceneObject? Fallen { get; private set; }

    /// <summary>
    /// Whether an enemy has fallen before the last one, whose fall the camera shows. It would be cut off at an edge of
    /// the picture, or lie between the last enemy and the hero. The player sees a boss again when the heroes gather
    /// beside it.
    /// </summary>
    public bool LeavesOut(SceneObject enemy) =>
        IsWatchingFall && BattleContext.Controller is { isOver: true, Ending.HaveGathered: false }
        && enemy != Fallen && enemy.Get<StageAIHandler>()?.IsRedTeam() == true
        && enemy.Get<StageUnitStatus>()?.isDie() == true;

    /// <summary>
    /// Whether the hero whom the camera shows with the falling unit is at its right side. The unit then falls to the
    /// left.
    /// </summary>
    public bool IsWinnerAtRight { get; internal set; }

    /// <summary>
    /// Whether the player still has to see how the boss falls, and who has defeated it. The heroes gather afterwards.
    /// </summary>
    public bool IsFallUnfinished { get; private set; }

    /// <summary>
    /// Whether units are moved so that no edge of the close-up cuts one off: at the fall of a boss, while a story
    /// offers a chain attack, at the end of a battle, and in the last story scene. The units in <see cref="Cast"/> stay
    /// in the picture.
    /// </summary>
    public bool HasCast => cast.Count > 0
        && (IsWatchingFall || IsBossOffered || !Rig.isFix && finalCloseUp is { Ended: false }
            || BattleContext.IsOver && Rig.Talk.IsListening);

    /// <summary>
    /// Whether the fight stands still, and a close-up shows the boss for whom a story offers a chain attack.
    /// </summary>
    public bool IsBossOffered => bossCloseUp is { Ended: false } && BattleContext.Clock.isChain
        && BattleContext.Field.chainAttackManager.OrNull()?.OfferedTarget != null;

    /// <summary>
    /// Units that the present close-up keeps completely in the picture. Without a close-up, those of the last one.
    /// </summary>
    public IReadOnlyList<SceneObject> Cast => cast;

    /// <summary>
    /// Hero of the last blow against a boss: the one named by the banner, or the nearest one without a banner. Others
    /// move aside so that the hero is visible. Null if the camera doesn't show a blow.
    /// </summary>
    public SceneObject? Striker { get; private set; }

    /// <summary>
    /// Whether a boss uses its skill for low health, speaks or is revived during the fight, so that nothing may hide
    /// it.
    /// </summary>
    public bool IsBossOnView => bossCloseUp is { Ended: false } || IsBossSpeaking;

    internal static bool IsBossSpeaking =>
        !BattleContext.IsOver && BattleContext.Field.stageEvent?.IsBossSpeaking == true;

    /// <summary>
    /// Shows the fall of a boss or of the last opponent, together with the attacker or the nearest hero, or with all
    /// heroes of a chain attack. Does nothing if the player has fixed the camera, or while it shows another fall. But
    /// the last enemy of a battle replaces a unit that isn't a boss.
    /// </summary>
    /// <param name="striker">Hero of the last blow. Null if the blow isn't shown.</param>
    public void ShowFall(SceneObject boss, SceneObject? striker)
    {
        bool isLast = BattleContext.Controller is { IsWon: true }
            && Fallen.OrNull()?.Get<StageUnitStatus>()?.getUnit().kind != Unit.KIND.BOSS;
        if (Rig.isFix || IsWatchingFall && !isLast) return;
        fallCloseUp?.Stop();
        bossCloseUp?.Stop();
        Fallen = boss;
        Striker = striker is { Destroyed: false, ActiveInScene: true } && striker != boss
            && striker.Get<StageUnitStatus>()?.isDie() != true ? striker : null;
        var winner = Striker != null ? Striker : FindNearestHero(boss);
        IsWinnerAtRight = winner != null && LastBlow.FindDrawnPlace(winner).X > boss.Transform.Position.X;
        var strikers = BattleContext.Field.chainAttackManager.OrNull()?.ShownStrikers ?? [];
        // The colour for a fallen hero would remain for the whole slow motion.
        Rig.mainCamera.Object.Get<CameraEffectManager>()?.StopDieEffect();
        fallCloseUp = Start(Fall(strikers.Count > 0 ? [boss, .. strikers] : winner != null ? [boss, winner] : [boss]));
    }

    /// <summary>
    /// Returns the direction to which the last boss turns while it falls, so that its face is visible.
    /// </summary>
    public static Quaternion DirectionOfFall(SceneObject boss)
    {
        string fall = boss.Get<StageAnimationHandler>()?.Clips.Death?.Name ?? "";
        bool isWinnerAtRight = BattleContext.Camera.Moments.IsWinnerAtRight;
        return Angles.Yaw(fall switch
        {
            "death" or "death_down" => ToLeft,
            "death_side_down" => OnSide, // In this clip, the head is always at the left.
            "death_back" or "death_back_right" => isWinnerAtRight ? ToRight : ToLeft,
            _ => isWinnerAtRight ? OnSide : -OnSide,
        });
    }

    /// <summary>Ends the close-up of a fall, so that the camera can show the winners.</summary>
    public void EndFall() => fallCloseUp?.Stop();

    /// <summary>
    /// Returns the hero nearest to the boss. Null if all heroes are too far away to be shown with the boss.
    /// </summary>
    internal static SceneObject? FindNearestHero(SceneObject boss)
    {
        var heroes = new List<SceneObject>();
        BattleContext.Units.GetBlueTeamPassiveTarget(false, heroes); // The living ones.
        float DistanceOf(SceneObject hero) => Vector3.Distance(hero.Transform.Position, boss.Transform.Position);
        float farthest = FarHero + VisualSize.Of(boss).Girth;
        return heroes.Where(hero =>
            hero is { Destroyed: false, ActiveInScene: true } && hero != boss && DistanceOf(hero) < farthest)
            .MinBy(DistanceOf);
    }

    /// <summary>
    /// Shows a close-up of a boss that uses its skill for low health, speaks during the fight, falls and is revived, or
    /// can be hit by the chain attack that a story offers.
    /// </summary>
    public void ShowBoss(SceneObject boss)
    {
        if (!Rig.isFix && !IsWatchingFall && bossCloseUp is not { Ended: false })
            bossCloseUp = Start(watching.With(boss));
    }

    IEnumerator<Wait> Fall(List<SceneObject> seen)
    {
        using var hold = Rig.Hold();
        var boss = seen[0];
        var stood = seen.ConvertAll(static one => one.Transform.Position);
        // Measured before the boss collapses.
        float narrowest = FallView * Math.Clamp(VisualSize.Of(boss).Height / LargeBoss, SmallBoss, 1);
        float lies = 0; // When the boss has come to lie.
        bool wasGathering = false; // Whether the heroes run to it.
        ShowAlone(true);
        try
        {
            for (float t = 0, end = BattleMode.Current.IsDuel ? MatchFall : PassingFall; t < end; t += Clock.RealDelta)
            {
                if (BattleContext.IsOver && !BattleMode.Current.IsDuel)
                    end = MathF.Max(end, IsFalling(boss) ? Math.Clamp(t + Lain, LastFall, LongestFall) : LastFall);
                // The camera doesn't leave a boss that is speaking.
                if (IsBossSpeaking)
                    end = MathF.Max(end, MathF.Min(t + Clock.RealDelta * 2, LastWords));
                // The last story scene calls EndFall when the boss gets up.
                bool isStoryNext =
                    BattleContext.Controller is { isOver: true, SectionStory: var story }
                    && (story.IsOn || story.Has(StageEventScript.SECTION_KIND.END));
                if (isStoryNext || BattleEnding.IsBehindChainResults)
                    end = MathF.Max(end, MathF.Min(t + Clock.RealDelta * 2, isStoryNext ? UntilStory : LongestFall));
                bool isBoss = BattleContext.Controller?.Ending.Boss.OrNull() == boss;
                if (BattleContext.IsOver && isBoss && IsFalling(boss)) lies = t;
                IsFallUnfinished = t < MathF.Max(Striker == null ? 0 : AttackerSeconds, lies + Lain);
                if (!IsFallUnfinished) Striker = null;
                bool haveGathered = BattleContext.Controller is { Ending.HaveGathered: true };
                if (haveGathered && !wasGathering) leaving = Clock.RealNow;
                wasGathering = haveGathered;
                if (haveGathered && !IsFalling(boss)) yield break;
                for (int i = seen.Count - 1; i >= 0; i--)
                {
                    if (Striker != null && seen[i] == Striker) stood[i] = Striker.Transform.Position;
                    if (seen[i] is { Destroyed: false, ActiveInScene: true } one
                        && (one == boss || Vector3.Distance(one.Transform.Position, stood[i]) <= MaxAttackerDistance))
                    {
                        continue;
                    }
                    seen.RemoveAt(i);
                    stood.RemoveAt(i);
                }
                var body = BattleContext.Controller?.Ending.LastBody.OrNull();
                // The last boss turns its face to the spectator. Earlier ones may revive, and must look where they did.
                if (body != null && body.Object == boss)
                {
                    boss.Transform.Rotation =
                        Quaternion.Slerp(boss.Transform.Rotation, DirectionOfFall(boss), Rig.Glide(0.15f));
                    if (BattleContext.IsOver) MakeRoom(boss, stood);
                }
                // Otherwise the hero would be drawn beside the unit's real place, and cover it.
                if (BattleContext.IsOver && seen.Contains(boss) && boss.Get<ReactionPose>() is { SideOffset: not 0 })
                    VictoryCheer.StandWhereDrawn(boss);
                if (seen.Count > 0)
                {
                    shown.Clear();
                    shown.AddRange(seen);
                    List<Figure> posing = shown.Remove(boss) ? [boss.Get<Figure>()!] : [];
                    // In the pose of the blow.
                    if (Striker != null && BattleContext.Clock.isDeath) posing.Add(Striker.Get<Figure>()!);
                    if (haveGathered) AddHeroes(shown, static _ => true); // They run to the sides of the last boss.
                    // All units in the picture stay in it.
                    else AddHeroes(shown, BattleContext.IsOver && t >= ArrivalSeconds ? IsInPicture : IsFallingHero);
                    var (above, below, least) = IsFreeOfDisplay
                        ? (CameraFraming.BelowLastDeath, CameraFraming.AboveFloor, FarFinalView)
                        : (CameraFraming.BelowDeath, CameraFraming.AboveHeroes, narrowest);
                    ComeClose(shown, FallView, least, haveGathered ? StepBack : t < ArrivalSeconds ? 0.14f : Drift,
                        CheeringBriefly, posing, above, below,
                        catchesUp: !haveGathered || SinceLeaving > LeavingSeconds);
                }
                yield return Wait.Frame;
            }
        }
        finally
        {
            if (!wasGathering) leaving = Clock.RealNow;
            Fallen = null;
            Striker = null;
            IsFallUnfinished = false;
            ShowAlone(false);
        }
    }

    /// <summary>
    /// Moves a boss that falls at an edge of the section a step inwards, so that the heroes can gather at both of its
    /// sides. The heroes and the camera move with it.
    /// </summary>
    /// <param name="stood">Places of the units that the close-up shows.</param>
    void MakeRoom(SceneObject boss, List<Vector3> stood)
    {
        if (Loop.Scenes.Get<OcclusionFader>()?.LyingBoss is not { } body) return;
        var step = VictoryCheer.FindMissingRoom(body) * Rig.Glide(0.15f);
        shown.Clear();
        AddHeroes(shown, static _ => true);
        shown.Add(boss);
        foreach (var one in shown) one.Transform.Position += step;
        for (int i = 0; i < stood.Count; i++) stood[i] += step;
    }

    /// <summary>Hides all labels and lets effects run in real time during a close-up, or ends both.</summary>
    void ShowAlone(bool on)
    {
        Loop.View.FlashesPass = on;
        if (Loop.Scenes.Get<BattleLabelLayout>() is { } layout) layout.IsHushed = on;
    }

    /// <summary>Whether a dead unit still moves.</summary>
    static bool IsFalling(SceneObject one) =>
        one is { Destroyed: false, ActiveInScene: true } && FindFallClip(one) is { } death
        && death.Time < death.Clip.StillFrom;

    IEnumerable<Wait> Watch(CoroutineArguments<SceneObject> boss)
    {
        using var hold = Rig.Hold();
        for (float t = 0,
            end = BossTime; (t < end || IsBossSpeaking || IsBossOffered) && boss.Value != null; t += Clock.RealDelta)
        {
            if (boss.Value.Get<StageAnimationHandler>()?.GetNowState() == ActorState.REVIVAL) end = t + BossTime;
            var (place, view) = CloseUpOf(boss.Value);
            view = MathF.Max(view * 1.15f, Rig.minHeroCameraFov * BossView);
            shown.Clear();
            AddHeroes(shown, IsFallingHero);
            var beside = LeaveRoomForText(place with { Y = Rig.defaultCameraPos.Y }, boss.Value, view);
            place = FrameBoss(boss.Value, view).Nearest(beside);
            SetCast(shown, place, view);
            cast.Add(boss.Value);
            Rig.MoveView(place, view, Rig.Glide(0.2f));
            Rig.CatchUp(FrameBoss(boss.Value, Rig.mainCamera.FieldOfView));
            yield return Wait.Frame;
        }
    }

    /// <summary>
    /// Coroutine that shows the entrance of a boss in slow motion. Restores the battle's speed even if the boss
    /// disappears.
    /// </summary>
    /// <param name="position">Relative to the rig. The height is replaced by the default one.</param>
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
            var start = eye.LocalPosition;
            var turn = eye.Rotation;
            var view = Rig.mainCamera.FieldOfView;
            var goal = position with { Y = Rig.defaultCameraPos.Y };
            const float FlightTime = 1 / 3f; // Real seconds in which the camera moves to a boss that enters.
            yield return Wait.Over(FlightTime, share =>
            {
                Rig.SetView(Vector3.Lerp(start, goal, share), float.Lerp(view, fieldOfView, share));
                // The opening clip may not have turned the camera yet.
                eye.Rotation = Quaternion.Slerp(turn, Rig.defaultCameraRot, share);
            }, isReal: true);
            yield return Wait.RealSeconds(MathF.Max(0, left - FlightTime));
            Perform(actor, actor.Clips.Idle);
            yield return Wait.RealSeconds(1);
            if (actor != null && actor.Clips.Move is { } move) actor.Clips.Change(move, StopMode.All, 1);
        }
        finally
        {
            // A boss that has turned to an opponent meanwhile keeps that direction.
            if (boss != null && boss.Transform.LocalRotation == shown) boss.Transform.LocalRotation = ahead;
            time.SetTimeType(GameTimeManager.TIME_TYPE.BOSS_TIME, false);
        }
    }

    /// <summary>
    /// Moves the camera to a super monster that has lost a part. If this ends the battle, the camera stays there.
    /// </summary>
    public IEnumerator<Wait> PlayPartsDieCameraAnimation(SceneObject core)
    {
        if (Rig.isFix) yield break;
        using var hold = Rig.Hold();
        var (start, view) = (Rig.mainCamera.Transform.LocalPosition, Rig.mainCamera.FieldOfView);
        var place = core.Transform.Position - Rig.Transform.Position;
        float x = Math.Clamp(place.X, Rig.minHeroCameraX, Rig.maxHeroCameraX),
            z = Math.Clamp(place.Z, Rig.minHeroCameraZ, Rig.maxHeroCameraZ);
        var goal = Rig.Aim(x, x, z, z, out _);
        for (float t = 0; t < 1;)
        {
            t += Clock.RealDelta * 10 * MathF.Max(MathF.Sin(t * MathF.PI / 2), 0.1f);
            Rig.SetView(Vector3.Lerp(start, goal, MathF.Min(1, t)),
                float.Lerp(view, Rig.minHeroCameraFov / 2, MathF.Min(1, t)));
            yield return Wait.Frame;
        }
        yield return Wait.RealSeconds(0.2f);
    }

    /// <summary>Plays a clip at normal speed while the battle is slowed down.</summary>
    void Perform(StageAnimationHandler actor, ClipState? clip)
    {
        if (actor != null && clip != null)
            actor.Clips.PlayAnew(clip, 1 / MathF.Max(Clock.Scale, GameTimeManager.GetChaindTimeScale()));
    }

    /// <summary>Coroutine that slowly widens the camera's field of view while the heroes leave.</summary>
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
