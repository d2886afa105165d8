namespace Fablemarch.Battle;

/// <summary>Moves a unit against its will: knock-backs, knock-downs and pushes.</summary>
sealed class ForcedMovement
{
    // Metres by which a hit knocks a unit back, if the hit has no distance of its own.
    const float KnockBackDistance = 3.5f;
    const float KnockBackSpeed = 14; // Metres per second.
    const float MinKnockBackSeconds = 0.1f; // A unit without room for a longer movement isn't knocked back.
    const float PushDistance = 2; // Metres by which a charging unit pushes a unit that it has already hit.

    readonly StageAnimationHandler unit;
    readonly PooledCoroutine<(Vector3, float, float)> gliding;
    readonly PooledCoroutine<(Vector3, float)> knockedBack, pushed;
    Coroutine? knock, push;

    public ForcedMovement(StageAnimationHandler unit)
    {
        this.unit = unit;
        gliding = new(Glide, atOnce: 2);
        knockedBack = new(BeKnockedBack);
        pushed = new(BePushed);
    }

    public bool IsPushing { get; private set; }

    Body? Body => unit.rigid;

    public void SetVelocity(float x, float y, float z)
    {
        if (Body == null || unit.status.isDie()) return;
        Body.Kinematic = false;
        if (unit.script.hero_move_speed > 0) Body.Velocity = new(x, y, z);
    }

    public void Halt()
    {
        if (Body != null) (Body.Kinematic, Body.Velocity) = (true, Vector3.Zero);
    }

    public void SendKnock(Command.Type type, string attacker, Vector3 attackerPosition, float distance) =>
        Command.send(unit.Object, type,
            new KnockCommand(attacker, unit.Transform.Position, attackerPosition, distance));

    /// <summary>
    /// Knocks the unit down with the given chance if it is weak: an ordinary monster, an object or a part.
    /// </summary>
    public void SendLowKnock(SceneObject attacker, float chance, float distance)
    {
        if (chance > CommandDice.Percent() && Unit.isLowUnit(unit.script.kind)) unit.SendKnockDown(attacker, distance);
    }

    public void KnockDown(KnockCommand knock)
    {
        PlaceBoth(knock);
        if (!unit.Object.ActiveInScene) return;
        Stop();
        unit.SetState(ActorState.KNOCKDOWN, [knock.Direction.X, knock.Direction.Y, knock.Direction.Z, knock.Distance]);
    }

    public void KnockBack(KnockCommand knock)
    {
        PlaceBoth(knock);
        if (!unit.Object.ActiveInScene) return;
        var way = AttackReach.Direction(knock.Direction, unit.Transform.Position);
        float free =
            unit.aihandler.Movement.MeasureFreeWay(way, knock.Distance == 0 ? KnockBackDistance : knock.Distance);
        if (free / KnockBackSpeed < MinKnockBackSeconds) return;
        Stop();
        if (unit.IsTransition(ActorState.KNOCKBACK)) this.knock = unit.Start(knockedBack.With((way, free)));
    }

    public void SendPush(SceneObject charger)
    {
        var way = AttackReach.Direction(charger.Transform.Position, unit.Transform.Position);
        float free = unit.aihandler.Movement.MeasureFreeWay(way, PushDistance);
        if (unit.IsSuperMonster() || free <= 0 || unit.status.isDie()) IsPushing = false;
        else if (!IsPushing) Command.send(unit.Object, Command.Type.commandPlayPush, new Push(way, free));
    }

    public void Push(Push push)
    {
        Stop();
        this.push = unit.Start(pushed.With((push.Direction, push.Distance)));
    }

    public void StopPush()
    {
        Stop(ref push);
        IsPushing = false;
    }

    /// <summary>Allows another push before the current one has ended.</summary>
    public void ForgetPush() => IsPushing = false;

    public void Stop()
    {
        unit.ChargeMovement.Stop();
        StopPush();
        Stop(ref knock);
    }

    public void Stop(ref Coroutine? force)
    {
        if (force is { Ended: false } running)
        {
            running.Stop();
            Halt();
        }
        force = null;
    }

    /// <summary>Moves the unit by exactly the given distance, independent of the frame rate.</summary>
    public IEnumerator<Wait> Glide(Vector3 way, float speed, float distance) => gliding.With((way, speed, distance));

    IEnumerable<Wait> Glide(CoroutineArguments<(Vector3, float, float)> arguments)
    {
        const float Tolerance = 0.001f; // Metres. Tolerance for rounding errors in the sum of steps.
        var (way, speed, distance) = arguments.Value;
        float most = speed * Clock.StepLength;
        for (float left = distance; left > Tolerance; left -= most)
        {
            var velocity = way * (speed * MathF.Min(1, left / most));
            SetVelocity(velocity.X, 0, velocity.Z);
            yield return Wait.Step;
        }
        Halt();
    }

    /// <summary>Moves the unit and its attacker to the places that the command contains.</summary>
    void PlaceBoth(KnockCommand knock)
    {
        unit.Transform.Position = knock.From;
        if (DeathSteps.FindKiller(knock.By) is { } attacker) attacker.Transform.Position = knock.Direction;
    }

    IEnumerable<Wait> BeKnockedBack(CoroutineArguments<(Vector3, float)> arguments)
    {
        var (way, distance) = arguments.Value;
        unit.aihandler.Movement.Stop();
        yield return unit.IsSuperMonster()
            ? Wait.Seconds(distance / KnockBackSpeed)
            : Wait.For(Glide(way, KnockBackSpeed, distance));
        unit.CrowdControl.Update();
    }

    IEnumerable<Wait> BePushed(CoroutineArguments<(Vector3, float)> arguments)
    {
        var (way, distance) = arguments.Value;
        IsPushing = true;
        unit.aihandler.Movement.Stop();
        yield return Wait.For(Glide(way, ChargeMovement.Speed, distance));
        IsPushing = false;
        unit.aihandler.Movement.Start();
    }
}
