namespace Fablemarch.Battle;

/// <summary>
/// Unit that takes part in an <see cref="Interlude"/>: its gesture, the thing that it holds meanwhile, and the place at
/// which its figure is drawn.
/// </summary>
sealed class GesturingUnit
{
    /// <summary>Layer of the gestures. It is above the layers of all clips that the fight plays.</summary>
    public const int Layer = 4;

    const string Steps = "walk"; // Clip of a hero who strolls to his place. The fight doesn't play it.
    const float FadeSeconds = 0.2f;
    const float Return = 4.5f; // Speed in metres per second with which a unit returns to its real position.
    const float Reserve = 0.15f; // Seconds for which the unit stands at its real position before the fight.

    readonly ClipPlayer clips;
    readonly ReactionPose pose;
    readonly Figure figure;
    readonly Figure? thing;
    ClipState? gesture;

    /// <param name="gestures">Names of the clips that the unit may play.</param>
    public GesturingUnit(SceneObject unit, ReadOnlySpan<string> gestures)
    {
        Unit = unit;
        clips = unit.Get<ClipPlayer>()!;
        pose = unit.GetOrAdd<ReactionPose>();
        figure = unit.Get<Figure>()!;
        (Pastime, string model) = figure.Model!.Pastime;
        if (model != "") thing = Prepare(unit, model);
        foreach (string clip in gestures) clips.Has(clip); // Creates the state of the clip.
    }

    public SceneObject Unit { get; }

    /// <summary>Clip that this unit likes to play. Empty if it has none of its own.</summary>
    public string Pastime { get; }

    /// <summary>Clip with which the unit answers another one next. Empty for a free choice.</summary>
    public string Answer { get; set; } = "";

    /// <summary>Point in time of the next gesture.</summary>
    public double Next { get; set; }

    /// <summary>Clip of the present gesture. Empty without one.</summary>
    public string Clip => gesture?.Name ?? "";

    /// <summary>Seconds that the present gesture takes.</summary>
    public float Length => gesture?.Length ?? 0;

    /// <summary>Position at which the unit would like to be with the others.</summary>
    public Vector3 Place { get; set; }

    /// <summary>Way from the unit's usual place among the others to the one that it has chosen.</summary>
    public Vector3 Detour { get; set; }

    public Vector3 DrawnPlace => Unit.Transform.Position + pose.Stroll;

    /// <summary>Whether the unit really moves, and doesn't only seem to.</summary>
    public bool IsRunning => Unit.Get<StageAnimationHandler>()!.NowActorState == ActorState.MOVE;

    /// <summary>Whether the unit walks to its place among the others, or back.</summary>
    public bool IsStrolling => clips.IsPlaying(Steps);

    /// <summary>Whether the unit stands or runs, nothing holds it, and the player hasn't sent it anywhere.</summary>
    public bool IsFree =>
        Unit.ActiveInScene
        && Unit.Get<StageAnimationHandler>() is { CrowdControl.IsHeld: false, status: { } status } actor
        && !status.isDie() && !actor.aihandler.Targeting.HasOrder
        && actor.NowActorState is ActorState.IDLE or ActorState.IDLE_BATTLE or ActorState.MOVE;

    /// <summary>Whether the figure of a unit has the clips for gestures.</summary>
    public static bool CanBe(SceneObject unit) =>
        unit.Get<ClipPlayer>() != null && unit.Get<Figure>()?.Model is { } model && model.Clip(Steps) != null
        && model.Clip("tell") != null;

    /// <summary>
    /// Moves the figure to its place among the others. In time before the next fight, it returns to where the unit
    /// really is.
    /// </summary>
    /// <param name="secondsLeft">Seconds until the fight continues.</param>
    public void Stroll(float secondsLeft)
    {
        const float Speed = 2.2f; // Metres per second.
        const float Farthest = 6; // Longest way in metres.
        const float Near = 0.05f; // Distance in metres at which the unit has arrived.
        // A running unit can return on the way into the fight.
        bool isBack = secondsLeft <= 0 || !IsRunning && secondsLeft < pose.Stroll.Length() / Return + Reserve;
        if (gesture != null && !isBack && !IsRunning) return; // Steps would cut the gesture off.
        var goal = isBack ? Vector3.Zero : (Place - Unit.Transform.Position) with { Y = 0 };
        if (goal.Length() > Farthest) goal *= Farthest / goal.Length();
        var way = goal - pose.Stroll;
        float speed = isBack ? Return : Speed, step = speed * pose.Clock.Delta;
        bool isThere = way.Length() <= MathF.Max(step, Near);
        pose.Stroll = isThere ? goal : pose.Stroll + Vector3.Normalize(way) * step;
        if (!isThere && !IsRunning && IsFree) Step(way, speed / figure.Size);
        else if (IsStrolling) Stand(isBack);
        else if (isBack || IsRunning) figure.Heading = null;
    }

    /// <summary>Whether the unit can finish a gesture and return to its real position before the next fight.</summary>
    public bool HasTimeFor(string clip, float secondsLeft) =>
        IsRunning || clips[clip]!.Length + pose.Stroll.Length() / Return + Reserve < secondsLeft;

    public void Start(string clip)
    {
        gesture = clips[clip]!;
        gesture.Layer = Layer;
        gesture.Wrap = Wrap.Once;
        gesture.MixFrom = IsRunning ? "chest" : null;
        gesture.Time = 0;
        clips.CrossFade(clip, FadeSeconds);
        if (clip == Pastime) Show(true);
    }

    /// <summary>
    /// Fades the gesture out at its end, or earlier if the unit isn't free any more. Returns false if there is none.
    /// </summary>
    public bool Continue(bool isFree)
    {
        if (gesture == null) return false;
        if (!isFree) gesture.Time = MathF.Max(gesture.Time, gesture.Length - FadeSeconds);
        float left = gesture.Length - gesture.Time;
        if (gesture.On && left < FadeSeconds) gesture.Weight = MathF.Min(gesture.Weight, left / FadeSeconds);
        if (!gesture.On || left <= 0) End();
        return true;
    }

    /// <summary>Turns to another unit, until the next gesture is over.</summary>
    public void LookAt(GesturingUnit other)
    {
        const float Back = 70; // Degrees by which a running unit turns the head to one behind it.
        bool isRight = other.DrawnPlace.X > DrawnPlace.X;
        if (!IsRunning) figure.Heading = new(isRight ? 1 : -1, 0, -1);
        else if (!isRight) pose.Glance = -Back;
    }

    /// <summary>Turns a standing unit to one side.</summary>
    public void LookAside(bool isRight) => figure.Heading = new(isRight ? 1 : -1, 0, -0.4f);

    void End()
    {
        gesture = null;
        pose.Glance = 0;
        Show(false);
    }

    void Step(Vector3 way, float pace)
    {
        if (gesture != null) End();
        var steps = clips[Steps]!;
        (steps.Layer, steps.Speed) = (Layer, pace);
        if (!steps.On) clips.CrossFade(Steps, FadeSeconds);
        figure.Heading = way;
    }

    /// <summary>Ends the walk. Among the others, the unit turns to their middle.</summary>
    void Stand(bool isBack)
    {
        clips[Steps]!.On = false;
        float inwards = MathF.Sign(pose.Stroll.X);
        figure.Heading = isBack ? null : new Vector3(inwards, 0, -0.6f);
    }

    /// <summary>Creates a thing in the free hand of a unit. It isn't visible yet.</summary>
    static Figure Prepare(SceneObject unit, string model)
    {
        var hand = new SceneObject("Pastime", unit) { Layer = unit.Layer }.Add<BoneAttachment>();
        hand.Bone = "heldL";
        var thing = new SceneObject("Thing", hand.Object) { Active = false, Layer = unit.Layer }.Add<Figure>();
        thing.Model = unit.Loop.Assets.Load<Model>(model);
        thing.BoneAttachment = hand;
        thing.Shadow = false;
        return thing;
    }

    void Show(bool isOn)
    {
        const float Size = 0.42f; // Height of every thing in metres.
        if (thing == null) return;
        thing.Transform.LocalScale = new(Size / thing.Model!.Height);
        thing.Object.Active = isOn;
        // The hand may hold something else during the fight.
        figure.SetPieceHidden("heldL", isOn);
    }
}
