namespace Fablemarch.Battle;

/// <summary>
/// Controls the movement of a unit: its path-finding agent, its obstacle for others, and its walk into a new section.
/// </summary>
sealed class UnitMovement(StageAIHandler mind)
{
    const float EaseSpeed = 2 / 3f; // Share of the change from marching speed to fighting speed in each second.
    const float RushFactor = 1.8f; // Factor for the speed of a unit with a rush buff until its first attack.

    bool isMarching, isSlowing;
    float pace;

    public Agent? Agent { get; private set; }
    public Obstacle? Obstacle { get; private set; }

    /// <summary>Whether the unit walks straight ahead at the start of a section, before it fights.</summary>
    public bool IsStraight { get; private set; }

    public float Speed
    {
        get
        {
            float speed = mind.battleData.GetMovingSpeed();
            if (mind.extensionAI.isFirstAttack && mind.buffHandler.getBuffExist(Unit.BUFF_KIND.BUFF_RUSH))
                return speed * RushFactor;
            return isSlowing ? pace : speed;
        }
    }

    StageAnimationHandler Body => mind.aniHandler;

    Transform Place => mind.Transform;

    public void FindComponents()
    {
        (Agent, Obstacle) = (mind.Object.Get<Agent>(), mind.Object.Get<Obstacle>());
        if (Agent != null) mind.extensionAI.CreateNavMesh(Agent);
    }

    public void Start()
    {
        Body.ForcedMovement.Halt();
        if (Agent == null || !ActionRules.CanWalk(Body)) return;
        Turn(true, false);
        if (Agent.HasPath) Body.CrowdControl.Walk(Speed);
        Agent.Halted = false;
    }

    public void Stop()
    {
        if (Agent != null) Turn(false, true);
    }

    /// <summary>Stops the unit and switches off its path-finding agent.</summary>
    public void StandAside()
    {
        Stop();
        if (Agent != null) Turn(false, false);
    }

    /// <summary>
    /// Switches path finding on or off for the unit. A super monster becomes an obstacle for others while its agent is
    /// off.
    /// </summary>
    public void Turn(bool isOn, bool isStop)
    {
        if (Body.IsSuperMonster())
        {
            if (Agent != null) Agent.Enabled = isOn;
            if (Obstacle != null) Obstacle.Enabled = !isOn;
        }
        else if (Agent != null)
        {
            if (isStop) Agent.Halted = true;
            else Agent.Enabled = isOn;
        }
    }

    /// <summary>
    /// Adjusts the radius of the path-finding agent to the unit's size. It is reduced for super monsters, so that they
    /// can pass between others.
    /// </summary>
    public void Resize()
    {
        float scale = Place.LocalScale.X;
        float radius = MathF.Max(0.5f, MathF.Min(1.5f / scale, 0.8f));
        if (Agent != null) Agent.Radius = radius * scale; // An obstacle grows with its object, an agent doesn't.
        if (Obstacle != null) Obstacle.Radius = radius;
    }

    public void Warp(Vector3 position)
    {
        Turn(true, false);
        if (Agent != null) Agent.Warp(position);
    }

    /// <summary>
    /// Exchanges the positions of this unit and another one. Does nothing if one of them is a part of a super monster.
    /// </summary>
    public void Swap(SceneObject? other)
    {
        if (other == null || mind.isSuperMonsterPart) return;
        if (other.Get<StageAIHandler>() is not { isSuperMonsterPart: false } his) return;
        Stop();
        his.Movement.Stop();
        (Place.Position, other.Transform.Position) = (other.Transform.Position, Place.Position);
    }

    /// <summary>Distance that the unit can go in a direction before it meets a wall, in metres.</summary>
    public float MeasureFreeWay(Vector3 direction, float distance)
    {
        if (BattleContext.Controller != null && !BattleContext.Controller.IsInSectionRange(Place.Position)) return 0;
        float radius = Body.Size.Width / 2;
        using var hits = mind.Loop.RentList<Hit>();
        mind.Loop.Physics.Sweep(Place.Position, direction, radius, distance, hits);
        foreach (var hit in hits)
            if (BattleContext.Field.CheckWall(hit.Collider)) distance = MathF.Min(distance, hit.Distance - radius);
        return MathF.Max(0, distance);
    }

    public void WalkTo(MoveCommand command)
    {
        var (speed, destination, start) = command;
        if (Agent == null) return;
        destination.Y = 0;
        Place.Position = start;
        if (destination.OnGround() != start.OnGround()) Body.SetRotation(Angles.Facing(destination - start));
        Body.CrowdControl.Walk(speed);
        Start();
        Agent.Speed = Body.getMovingDistance(speed);
        if (Agent.Running) Agent.GoTo(destination);
    }

    /// <summary>Walks into a new section at marching speed and slows down to fighting speed on the way.</summary>
    public IEnumerator<Wait> WalkIn(float speed, float maxDistance)
    {
        if (mind.status.isDie()) yield break;
        isSlowing = IsStraight = isMarching = true;
        Turn(true, false); // A ranged unit that attacks from where it arrives must take up room too.
        float t = 0;
        Ease();
        float walked = 0;
        while (isMarching && walked < maxDistance && !mind.status.isDie())
        {
            Ease();
            Body.CrowdControl.Walk(Body.getMovingSpeed(speed));
            Place.Position += Place.Forward * (speed * mind.Clock.Delta);
            yield return Wait.Frame;
            walked += speed * mind.Clock.Delta;
        }
        if (mind.status.isDie()) yield break;
        IsStraight = false;
        while (!mind.status.isDie() && isSlowing)
        {
            Ease();
            yield return Wait.Frame;
        }

        void Ease()
        {
            t += mind.Clock.Delta * EaseSpeed;
            pace = Eased(speed, t);
        }
    }

    /// <summary>Interpolates between marching speed (t = 0) and fighting speed (t = 1).</summary>
    public float Eased(float speed, float t) =>
        float.Lerp(Body.getMovingSpeed(speed), mind.battleData.GetMovingSpeed(), Math.Clamp(t, 0, 1));

    /// <summary>Ends the walk onto the battlefield.</summary>
    public void EndWalkIn() => isMarching = false;

    /// <summary>Ends the part of the walk in which the unit slows down.</summary>
    public void EndSlowing() => isSlowing = false;

    /// <summary>Walks off the battlefield, then destroys the unit.</summary>
    public IEnumerator<Wait> WalkOff()
    {
        // Distance in metres after which a unit that leaves the battlefield is destroyed.
        const float WalkOffDistance = 10;
        mind.PlayAutoSkillMobStop();
        float speed = mind.IsPrepared ? Body.getMovingDistance() : 0;
        if (speed <= 0)
        {
            mind.Object.Destroy();
            yield break;
        }
        if (Place.LocalPosition.Z > 0) Place.LocalRotation = Quaternion.Identity;
        for (float left = WalkOffDistance / speed; left > 0; left -= mind.Clock.Delta)
        {
            Body.CrowdControl.Walk(mind.battleData.GetMovingSpeed());
            Place.LocalPosition += Place.Forward * (speed * mind.Clock.Delta);
            yield return Wait.Frame;
        }
        mind.Object.Destroy();
    }

    /// <summary>
    /// Lets the unit step aside between hits and during normal attacks. Does nothing during skills, while a buff
    /// holds the unit, or after the heroes have gathered at the end of a battle.
    /// </summary>
    public void Shuffle()
    {
        if (Agent == null) return;
        Agent.Shuffles = BattleContext.Phase < EndingPhase.Gathering && Agent.Halted && ActionRules.CanStepAside(Body);
    }
}
