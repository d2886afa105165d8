using static Fablemarch.Game.EffectMath;

namespace Fablemarch.Battle;

/// <summary>
/// Changes the posture of a unit's figure after hits, during its attacks, before skills and at low health. The battle
/// itself isn't changed.
/// </summary>
public sealed partial class ReactionPose : Component
{
    /// <summary>
    /// Reel: seconds to recover from a hit or an attack. The others: seconds to catch up with the clip after a pause
    /// (CatchUp) and for a breath before a skill (BreathSeconds), and degrees of bending forward at low health
    /// (WearyBend).
    /// </summary>
    const float Reel = 0.24f, CatchUp = 0.14f, BreathSeconds = 0.55f, WearyBend = 30;

    /// <summary>
    /// Seconds after a hit until the target has been pushed, and until the attacker has moved forward. Without them the
    /// figures would jump.
    /// </summary>
    const float ThrowDelay = 0.05f;

    /// <summary>
    /// AttackMovement: distance by which the figure of an attacker moves towards its target. LeanIn: angle in radians
    /// by which it leans forward.
    /// </summary>
    const float AttackMovement = 0.32f, LeanIn = 0.22f;

    /// <summary>
    /// Lowest height of <see cref="Top"/> while the unit lies, as a share of its standing height.
    /// </summary>
    const float LyingHeight = 0.45f;

    /// <summary>
    /// Largest distance of a melee attack, for which the figure of the attacker moves towards its target.
    /// </summary>
    const float MeleeDistance = 4.5f;

    /// <summary>Distance from which a normal attack has no line to its target.</summary>
    const float PlainLineDistance = 3;

    /// <summary>
    /// LargeSize: size from which a unit nods when it is hit, instead of being pushed far. NodBend and NodTime: degrees
    /// and seconds of the nod.
    /// </summary>
    const float LargeSize = 1.7f, NodBend = 13, NodTime = 0.7f;

    /// <summary>
    /// Seconds of a sigh of the last enemy while the heroes cheer, and degrees by which it lifts its head before.
    /// </summary>
    const float SighSeconds = 2.4f, SighBend = 28;

    /// <summary>
    /// Seconds for which a super monster staggers. It bends by an angle in degrees, and leans by one in radians.
    /// </summary>
    const float StaggerSeconds = 1.3f, StaggerBend = 16, StaggerLean = 0.16f;

    /// <summary>
    /// Height to which a unit is thrown up when the ground shakes, and seconds until it stands again.
    /// </summary>
    const float ThrowHeight = 0.45f, ThrowSeconds = 0.42f;

    /// <summary>Approximate delay in seconds with which <see cref="Top"/> follows the head.</summary>
    const float HeadDelay = 0.08f;

    /// <summary>Share by which a unit is flat when it begins to unfold.</summary>
    const float Flatness = 0.96f;

    /// <summary>Speed in degrees per second at which a unit turns its head to another one.</summary>
    const float GlanceSpeed = 260;

    readonly RunningPose running;
    double nodded = double.MinValue, staggered = double.MinValue, sighed = double.MinValue, thrownUp = double.MinValue;
    double unfolded = double.MinValue, foldedUp = double.MaxValue;
    float unfolding = 1, folding = 1; // Seconds that these two take.
    double struck = double.MinValue, lunged = double.MinValue, held = double.MinValue, inhaled = double.MinValue;
    float hold, lateBefore, weariness, wearinessGoal, side;
    float turned; // Degrees by which the head is turned now, see Glance.
    Push thrown, lunge; // Movements of a target and of an attacker.
    Vector3? top; // Null until the unit has been shown for a frame.
    StageUnitStatus? status;

    public ReactionPose() => running = new(this);

    /// <summary>
    /// Distance to the right of the unit's real position at which its figure is drawn, so that other units don't hide
    /// it.
    /// </summary>
    [NotCopied]
    public float SideOffset { get; set; }

    /// <summary>
    /// Distance behind the unit's real position at which its figure is drawn, so that it doesn't stand far in front of
    /// a super monster.
    /// </summary>
    [NotCopied]
    public float DepthOffset { get; set; }

    /// <summary>
    /// Way on the ground from the unit's real position to the one at which its figure is drawn while the heroes rest
    /// together, see <see cref="Interlude"/>.
    /// </summary>
    [NotCopied]
    public Vector3 Stroll { get; set; }

    /// <summary>Way on the ground from the unit's real position to the one at which its figure is drawn.</summary>
    public Vector3 Offset =>
        new Vector3(SideOffset, 0, DepthOffset) + Stroll + MatchSpacing.FindOffset(Transform.Position + Lag);

    /// <summary>
    /// Additional way from the unit's real position to its figure, which glides where the unit moves in jumps.
    /// </summary>
    public Vector3 Lag => (Object.Get<Body>()?.Lag ?? default) + (Object.Get<Agent>()?.Lag ?? default);

    /// <summary>
    /// Degrees by which the unit turns its head to its left, to look at another one. Below 0 to its right.
    /// </summary>
    [NotCopied]
    public float Glance { get; set; }

    /// <summary>Height to which a hero leaps for the last blow against a boss.</summary>
    [NotCopied]
    public float Leap { get; set; }

    /// <summary>
    /// Position of the top of the figure's head, relative to the unit. It follows quick movements with a short delay,
    /// so that what is shown there doesn't tremble.
    /// </summary>
    public Vector3 Top => top ?? Offset with { Y = VisualSize.Of(Object).Height };

    /// <summary>
    /// Shows the reaction to a hit: the target is pushed, the attacker stops for a moment, and heavy hits shake the
    /// camera.
    /// </summary>
    /// <param name="lost">Share of its whole health that the target loses.</param>
    public static void ReactToHit(SceneObject striker, SceneObject target, HitStrength strength, float lost = 0)
    {
        // Heavy hits look stronger the more health they cost.
        float force = strength == HitStrength.Plain ? 1 : Math.Clamp(0.9f + 2 * lost, 1, 1.6f);
        var offset = (target.Transform.Position - striker.Transform.Position).OnGround();
        float distance = offset.Length();
        float stay = strength switch { HitStrength.Plain => 0.05f, HitStrength.Heavy => 0.1f, _ => 0.13f } * force;
        var way = distance > 0 ? offset / distance : Vector2.UnitX;
        target.Get<ReactionPose>()?.StartHitReaction(way, strength, stay, force);
        if (distance < MeleeDistance && striker != target) striker.Get<ReactionPose>()?.Lunge(way, stay);
        // The prop of a skill flies to the target, and so does the missile of a normal attack.
        bool isFlying = strength == HitStrength.Plain
            ? distance >= PlainLineDistance
            : striker.Get<ActorFxEvent>()?.FindPropColor() != null;
        if (striker != target && !isFlying && !BattleContext.IsOver
            && ShowOfSide(striker, "fx_stroke_own", "fx_stroke_foe") is { Destroyed: false } shown)
        {
            var stroke = shown.Get<AttackLineEffect>()!;
            (stroke.Target, stroke.Size) = (target, strength == HitStrength.Plain ? 0.7f : 1.4f);
        }
        if (strength == HitStrength.Plain
            || !BattleContext.Camera.Effects.Shake(strength == HitStrength.Heavy ? 0.7f : 1))
        {
            return;
        }
        if (StageActorFxEventManager.ShowHit(Resources.Load<SceneObject>("fx_clash"), target) is { } clash)
            clash.Get<ClashEffect>()!.Force = force;
        target.Get<SoundHandler>()?.PlayWeight(isLast: target.Get<StageUnitStatus>()?.isDie() == true);
    }

    /// <summary>Lets a large unit stagger for a long moment, because a part of it has broken off.</summary>
    public void Stagger()
    {
        staggered = Clock.Now;
        BattleContext.Camera.Effects.Shake(1);
    }

    /// <summary>
    /// Shows that a skill is about to start: by a breathing pose, its sound, and an effect in the colour of the unit's
    /// team.
    /// </summary>
    public void ShowSkillStart()
    {
        inhaled = Clock.Now;
        Object.Get<SoundHandler>()?.PlayBreath();
        ShowOfSide(Object, "fx_breath_own", "fx_breath_foe");
    }

    /// <summary>Lets a new unit unfold from the ground like a paper figure.</summary>
    /// <param name="seconds">How long it takes.</param>
    public void Unfold(float seconds)
    {
        unfolded = Clock.Now;
        unfolding = seconds;
        // The first picture may be drawn before this component has run.
        Object.Get<Figure>()?.PoseOffset = new() { Stretch = -Flatness };
    }

    /// <summary>Lets the unit fold to the ground like a paper figure, before it is hidden.</summary>
    /// <param name="seconds">How long it takes.</param>
    public void FoldUp(float seconds) => (foldedUp, folding) = (Clock.Now, seconds);

    /// <summary>Lets the unit fly up for a moment, because the ground has shaken.</summary>
    public void ThrowUp() => thrownUp = Clock.Now;

    /// <summary>Ends the reaction to a hit: the unit is no longer pushed, and its pose follows the clips.</summary>
    public void EndHitReaction() => held = struck = double.MinValue;

    protected override void OnFirstFrame()
    {
        status = Object.Get<StageUnitStatus>();
        if (status != null) status.UpdateCurrentHPEvent += UpdateWeariness;
    }

    protected override void OnLate()
    {
        // PERF: no picture is drawn without a window.
        if (!Loop.View.HasWindow || Object.Get<Figure>() is not { } figure) return;
        // After the battle, the faces of all heroes are visible.
        weariness = Approach(weariness, BattleContext.IsOver ? 0 : wearinessGoal, 2 * Clock.Delta);
        turned = Approach(turned, Glance, GlanceSpeed * Clock.Delta);
        var steps = running.UpdateSteps();
        figure.PoseOffset = ComputePose(figure, running.LeanIntoRun()) with { Steps = steps };
        if (Clock.Now > sighed + SighSeconds && IsBeaten(figure)) sighed = Clock.Now;
        FacePlayer(figure);
        TurnToSide(figure);
        FollowHead(figure);
    }

    void FollowHead(Figure figure)
    {
        var head = figure.TopOfHead - Transform.Position;
        head.Y = MathF.Max(head.Y, VisualSize.Of(Object).Height * LyingHeight);
        top = Vector3.Lerp(top ?? head, head, 1 - MathF.Exp(-Clock.Delta / HeadDelay));
    }

    protected override void OnHide()
    {
        struck = lunged = held = inhaled = sighed = staggered = thrownUp = double.MinValue;
        foldedUp = double.MaxValue;
        thrown = lunge = default;
        side = SideOffset = DepthOffset = Leap = Glance = turned = 0;
        Stroll = default;
        running.Reset();
        top = null;
        if (Object.Get<Figure>() is not { } figure) return;
        figure.EndTurn();
        figure.PoseOffset = default; // The unit may be shown again elsewhere.
    }

    /// <summary>Shows an effect that differs between the player's units and enemies.</summary>
    static SceneObject? ShowOfSide(SceneObject unit, string own, string foe)
    {
        bool isOwn = unit.Get<StageAIHandler>()?.IsBlueTeam() == true;
        return StageActorFxEventManager.ShowHit(Resources.Load<SceneObject>(isOwn ? own : foe), unit);
    }

    /// <summary>Whether this is the last enemy, who lies or sits between the cheering heroes.</summary>
    bool IsBeaten(Figure figure) =>
        BattleContext.IsOpen && BattleContext.Controller?.Ending is { HaveGathered: true } ending
        && ending.LastBody == figure
        && Object.Get<StageAnimationHandler>()?.Clips.Death is { On: true };

    /// <summary>Leans the figure forward for an attack.</summary>
    void Lunge(Vector2 towards, float stay)
    {
        lunge = new(FindWay(lunge, lunged), towards, stay, Clock.RealNow);
        lunged = Clock.Now;
        HoldPose(stay);
    }

    void StartHitReaction(Vector2 from, HitStrength strength, float stay, float force)
    {
        float distance = strength switch { HitStrength.Plain => 0.2f, HitStrength.Heavy => 0.36f, _ => 0.46f };
        thrown = new(FindWay(thrown, struck), from * (distance * force), stay, Clock.RealNow);
        struck = Clock.Now;
        if (Clock.Now > nodded + NodTime * 1.5f && Object.Get<Figure>() is { Size: >= LargeSize }) nodded = Clock.Now;
        HoldPose(stay);
    }

    void HoldPose(float seconds)
    {
        // Units that are hit again and again must not stand still all the time.
        if (Clock.Now < held + hold + CatchUp && seconds <= hold) return;
        lateBefore = FindDelay();
        (held, hold) = (Clock.Now, seconds);
    }

    /// <summary>Returns the seconds by which the pose lags behind the clips.</summary>
    float FindDelay()
    {
        // Seconds in which the pose catches up with the moment of a hit, if the unit was still held by the last one.
        const float Rush = 0.05f;
        float since = Since(held, 9);
        if (since < hold) return since + lateBefore * MathF.Max(0, 1 - since / Rush);
        return hold * Math.Clamp(1 - (since - hold) / CatchUp, 0, 1);
    }

    void UpdateWeariness() =>
        wearinessGoal = !status!.isDie() && status.GetCurrentHP() < status.GetBaseHP() * LowHealthWarning.HealthShare
            ? 1
            : 0;

    PoseOffset ComputePose(Figure figure, Vector2 lean)
    {
        float ahead = BattleContext.IsOpen ? BattleContext.Clock.Ahead : 0;
        float sinceBlow = Since(struck, 9), late = FindDelay() - ahead;
        float breath = Drawn(Since(inhaled, BreathSeconds) / BreathSeconds);
        float sigh = Sigh(Since(sighed, SighSeconds) / SighSeconds);
        Vector2 forth = FindWay(lunge, lunged), back = FindWay(thrown, struck) / MathF.Max(1, figure.Size);
        // Quickly down, slowly up.
        float nod = MathF.Sin(MathF.PI * MathF.Sqrt(Since(nodded, NodTime) / NodTime));
        float stagger = 1 - Since(staggered, StaggerSeconds) / StaggerSeconds;
        float flown = Since(thrownUp, ThrowSeconds) / ThrowSeconds, flight = 4 * ThrowHeight * flown * (1 - flown);
        var apart = Offset with { Y = Leap + flight } + Lag + running.UpdateWayAhead();
        float flat = Flatness * (1 - Ease.Back.At(Since(unfolded, unfolding) / unfolding));
        if (foldedUp <= Clock.Now) flat = Flatness * Ease.In.At(Since(foldedUp, folding) / folding);
        float far = back.Length();
        float moved = MathF.Abs(flat) + far + MathF.Abs(late) + breath + sigh + weariness + forth.Length() + stagger
            + MathF.Abs(nod);
        if (moved < 1e-5f) return new() { Shift = apart, Lean = lean, Turn = turned };

        var shift = back + thrown.Tremble(sinceBlow) + forth * AttackMovement;
        float sway = stagger * MathF.Sin(stagger * 12);
        float bend = StaggerBend * stagger * stagger;
        bend += WearyBend * weariness + NodBend * nod - 12 * breath - SighBend * sigh;
        return new()
        {
            Shift = shift.AtHeight(0) + apart,
            Lean = back * 0.7f + forth * LeanIn + Vector2.UnitX * (StaggerLean * sway) + lean,
            Stretch = 0.1f * breath - 0.35f * far - flat,
            // The fight may stand still while a figure is on view, and a hat would hide the face of one that bends
            // forward.
            Bend = (bend + 80 * Vector2.Dot(Transform.Forward.OnGround(), back)) * (1 - upright),
            Turn = turned,
            Late = late,
        };
    }

    /// <summary>Returns the way that the figure has moved since a hit.</summary>
    Vector2 FindWay(Push push, double moment) => push.At(Since(moment, 9), (float)(Clock.RealNow - push.Start));

    /// <summary>Returns the seconds since a moment, or the given number if more have passed.</summary>
    float Since(double moment, float most) => (float)Math.Min(Clock.Now - moment, most);

    /// <summary>
    /// Returns how far a sighing unit has lifted its head, from 0 to 1, for a share t of the sigh. It rises slowly and
    /// sinks quickly.
    /// </summary>
    static float Sigh(float t) => MathF.Pow(MathF.Sin(MathF.PI * t * t), 2);

    /// <summary>
    /// Returns the strength of the breathing pose before a skill, from 0 to 1, for a share t of its duration.
    /// </summary>
    static float Drawn(float t)
    {
        const float Full = 0.45f; // Share of the duration after which the breath is deepest.
        return t < Full ? EaseOut(t / Full) : MathF.Max(0, 1 - MathF.Pow((t - Full) / (1 - Full), 3));
    }

    /// <summary>Quick movement of a figure, from which it recovers slowly.</summary>
    /// <param name="Before">Where the figure was when the movement began, because the last one wasn't over.</param>
    /// <param name="Way">Way of the whole movement.</param>
    /// <param name="Stay">Seconds for which the figure stays there.</param>
    /// <param name="Start">Real time at which the movement began.</param>
    readonly record struct Push(Vector2 Before, Vector2 Way, float Stay, double Start)
    {
        /// <summary>Returns the way that the figure has moved after some seconds.</summary>
        /// <param name="real">The same in real time. The movement itself doesn't wait for the end of a slow motion.
        /// </param>
        public Vector2 At(float since, float real) =>
            Vector2.Lerp(Before, Way, MathF.Min(1, real / ThrowDelay))
            * MathF.Pow(Math.Clamp(1 - (since - Stay) / Reel, 0, 1), 2);

        /// <summary>Returns the way by which the target of a strong hit trembles while it stays.</summary>
        public Vector2 Tremble(float since)
        {
            const float Strong = 0.3f; // Length of the way from which a target trembles.
            bool isStill = since >= ThrowDelay && since <= Stay && Way.Length() > Strong;
            return isStill ? Vector2.Normalize(Way) * (0.05f * MathF.Sin(since * 150)) : default;
        }
    }
}
