namespace Fablemarch.Engine;

/// <summary>Moves its object to a destination, around obstacles and other agents.</summary>
public sealed class Agent : Component
{
    const float SearchInterval = 0.25f; // Seconds between two searches for the next corner of the path.
    const float ArrivalDistance = 0.05f; // Metres from the goal at which it has arrived.
    // Seconds without progress after which the agent stops. Long enough to try half the way around a foe.
    const float StuckSeconds = 4;
    const float AnySideSeconds = 0.8f; // Seconds without progress after which the agent attacks its foe from any side.
    const float Detour = 0.3f; // Metres outside its reach at which the agent stays while it goes around a foe.
    const float ShuffleSpeed = 1.25f; // Metres per second at which a fighting agent steps aside.
    const float LongestStep = 0.15f; // Metres that a walking unit moves in a frame.

    Vector2 goal;
    SceneObject? chased;
    Vector2? side, aside;
    bool anySide;
    (Vector2 Place, bool Last) next;
    float sinceLook;
    float stuck; // Seconds without progress.
    PushGlide glide;

    /// <summary>Metres per second.</summary>
    public float Speed { get; set; } = 3.5f;

    /// <summary>Degrees per second.</summary>
    public float TurnSpeed { get; set; } = 270;

    public float Radius
    {
        get;
        set
        {
            field = value;
            UpdateCrowd();
        }
    } = 0.5f;

    /// <summary>
    /// Decides which of two agents moves aside: the one with the higher number. If the numbers are equal, both do.
    /// </summary>
    public int Priority { get; set; } = 50;

    /// <summary>
    /// The object that the agent fights. If the destination of <see cref="GoTo"/> is that object, the agent follows it
    /// and chooses a place from which it can attack.
    /// </summary>
    [NotCopied]
    public SceneObject? Foe
    {
        get;
        set
        {
            if (ReferenceEquals(field, value)) return;
            field = value;
            UpdateCrowd();
        }
    }

    /// <summary>Distance between the centres of agent and foe at which the agent can attack.</summary>
    public float Reach
    {
        get;
        set
        {
            field = value;
            UpdateCrowd();
        }
    }

    /// <summary>
    /// Direction from the foe to the side on which the agent prefers to stand, so that the teams face each other. The
    /// longer the vector, the longer the detour that the agent accepts. 0 for no preference.
    /// </summary>
    [NotCopied]
    public Vector2 Home { get; set; }

    /// <summary>
    /// Whether the agent may step aside while it stands, so that agents don't hide each other from the viewer.
    /// </summary>
    public bool Shuffles { get; set; }

    /// <summary>Whether the agent pauses. It keeps its destination.</summary>
    public bool Halted
    {
        get;
        set
        {
            field = value;
            UpdateCrowd();
        }
    }

    /// <summary>
    /// Whether the agent is still walking to the destination of <see cref="GoTo"/>. False once it has arrived or can't
    /// get nearer because of other agents.
    /// </summary>
    public bool HasPath { get; private set; }

    /// <summary>
    /// Whether the agent has stopped because there is no path. Another call of <see cref="GoTo"/> starts it again.
    /// </summary>
    public bool GaveUp => !HasPath && stuck == StuckSeconds;

    public Vector3 Velocity { get; private set; }

    /// <summary>
    /// Distance from the object's position to the place where it should be drawn, while it glides to where others have
    /// pushed it.
    /// </summary>
    public Vector3 Lag => -glide.FindRest(Loop.Clock.RealNow).AtHeight(0);

    internal Vector2 Place { get; private set; }

    /// <summary>Index of the agent in the <see cref="Crowd"/>; -1 while it is hidden.</summary>
    internal int Slot { get; set; } = -1;

    /// <summary>
    /// Angle in radians by which the agent turned aside for others in the last frame. It prefers to pass them on the
    /// same side again.
    /// </summary>
    internal float Lean { get; set; }

    internal bool Walking => HasPath && !Halted;

    /// <summary>
    /// The place where the agent stands or is going to stand, which others keep free. Null while it only passes
    /// through.
    /// </summary>
    internal Vector2? Claim => Walking ? goal + side * Reach : aside ?? Place;

    bool Chases => chased != null && chased == Foe;

    public void GoTo(Vector3 destination)
    {
        var before = chased;
        chased = Foe != null && Vector2.Distance(Foe.Transform.Position.OnGround(), destination.OnGround()) < Radius
            ? Foe
            : null;
        if (chased != before) (side, anySide) = (null, false);
        if (Vector2.Distance(goal, destination.OnGround()) > Radius) stuck = 0;
        goal = destination.OnGround();
        sinceLook = SearchInterval;
        HasPath = true;
        UpdateCrowd();
    }

    public void Stop()
    {
        HasPath = false;
        (side, aside) = (null, null);
        Velocity = Vector3.Zero;
        UpdateCrowd();
    }

    /// <summary>Moves the agent to another place at once and clears its destination.</summary>
    public void Warp(Vector3 place)
    {
        Stop();
        glide = default;
        Transform.Position = place;
        Place = place.OnGround();
        UpdateCrowd();
    }

    protected override void OnShow()
    {
        Place = Transform.Position.OnGround();
        Loop.Navigation.Add(this);
    }

    protected override void OnHide()
    {
        Stop();
        Loop.Navigation.Remove(this);
    }

    protected override void OnFrame()
    {
        float time = Clock.Delta;
        if (time == 0) return;

        var before = Transform.Position.OnGround();
        // Other code moves it quickly, perhaps through others in each frame.
        bool isCarried = Vector2.Distance(Place, before) > LongestStep;
        Place = before;
        if (Walking) Walk(time);
        else Shuffle(time);
        var free = Loop.Navigation.KeepApart(this, Place);
        if (!isCarried) glide.Add(free - Place, Loop.Clock.RealNow);
        Place = free;
        if (Place != before) Transform.Position = Place.AtHeight(Transform.Position.Y);
        Velocity = ((Place - before) / time).AtHeight(0);
        UpdateCrowd();
        if (Walking && HasArrived()) Stop();
    }

    bool HasArrived()
    {
        if (next.Last && Vector2.Distance(Place, next.Place) < ArrivalDistance) return true;
        return Chases && Vector2.Distance(Place, goal) < Reach - 2 * Detour;
    }

    /// <summary>
    /// Updates the agent's position and claimed place in the <see cref="Crowd"/>. Call this after each change of
    /// either.
    /// </summary>
    void UpdateCrowd()
    {
        if (Slot >= 0) Loop.Navigation.Crowd.Update(this);
    }

    void Walk(float time)
    {
        aside = null;
        sinceLook += time;
        if (sinceLook >= SearchInterval || Vector2.Distance(Place, next.Place) < TurningDistance())
        {
            next = Chases ? NextToFoe() : Loop.Navigation.Next(this, goal);
            sinceLook = 0;
        }
        var way = next.Place - Place;
        float length = way.Length();
        if (length > 0) Step(way / length, MathF.Min(Speed * time, length), time);
        // An obstacle beside it covers the place to which it is going.
        else stuck = MathF.Min(stuck + time, StuckSeconds);
    }

    /// <summary>Distance from the next corner at which the agent goes on to the one after it.</summary>
    float TurningDistance()
    {
        if (next.Last) return ArrivalDistance;
        return side == null ? Radius : Detour;
    }

    (Vector2 Place, bool Last) NextToFoe()
    {
        goal = Foe!.Transform.Position.OnGround();
        anySide |= stuck > AnySideSeconds;
        if (anySide || Reach <= 0 || Vector2.Distance(Place, goal) <= Reach
            || Loop.Navigation.Positioning.AreAstray(Place, goal))
        {
            side = null;
            return (Loop.Navigation.NextRound(this, goal, null), false);
        }
        side = Loop.Navigation.Positioning.Side(this, goal, side);
        var before = goal + side.Value * (Reach + Detour);
        if (Vector2.Distance(Place, before) < 2 * Detour) return (goal + side.Value * (Reach - 2 * Detour), false);
        var reach = Footprint.Circle(goal, Reach + Detour / 2);
        return (Loop.Navigation.NextRound(this, before, reach), false);
    }

    void Shuffle(float time)
    {
        if (Halted)
        {
            side = null;
            anySide = false;
            stuck = 0;
        }
        sinceLook += time;
        if (!Shuffles) aside = null;
        else if (sinceLook >= SearchInterval)
            (aside, sinceLook) = (Loop.Navigation.Positioning.FindClearerPlace(this), 0);
        if (aside is not { } place) return;
        float left = Vector2.Distance(Place, place);
        var step = left > ShuffleSpeed * time ? Vector2.Lerp(Place, place, ShuffleSpeed * time / left) : place;
        if (Loop.Navigation.Positioning.KeepsReach(this, step)) Place = step;
    }

    void Step(Vector2 way, float length, float time)
    {
        var heading = Loop.Navigation.Steer(this, way, goal);
        bool nearer = Vector2.Dot(Velocity.OnGround(), way) > Speed / 2;
        stuck = Math.Clamp(stuck + (nearer ? -2 : 1) * time, 0, StuckSeconds);
        if (stuck == StuckSeconds && (MathF.Abs(Lean) > 1.2f || Loop.Navigation.IsBlocked(this, way)))
        {
            Stop(); // All places around the goal are taken, so it can't get nearer.
            return;
        }
        Place += heading * length;
        Turn(heading, TurnSpeed * time);
    }

    void Turn(Vector2 heading, float most)
    {
        float wanted = MathF.Atan2(heading.X, heading.Y) * (180 / MathF.PI);
        float now = Transform.Euler.Y;
        float left = MathF.IEEERemainder(wanted - now, 360);
        Transform.Rotation = Angles.Yaw(now + Math.Clamp(left, -most, most));
    }
}
