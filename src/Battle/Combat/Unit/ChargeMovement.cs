namespace Fablemarch.Battle;

/// <summary>Moves a unit in a charge through its enemies, or while another unit pulls it.</summary>
sealed class ChargeMovement
{
    /// <summary>Speed of charges, pulls and pushes, in metres a second.</summary>
    public const float Speed = 42;

    const float SweepLength = 2; // Length in metres of the area in front of a charging unit in which it hits others.

    readonly StageAnimationHandler unit;
    readonly List<SceneObject> struck = new(8);
    readonly PooledCoroutine<ChargeCommand> charging;
    Coroutine? charge;

    public ChargeMovement(StageAnimationHandler unit) => (this.unit, charging) = (unit, new(RunThrough));

    public bool IsCharging { get; private set; }

    Vector3 Here => unit.Transform.Position;

    /// <summary>Lets the unit charge in the direction that it faces.</summary>
    /// <param name="distance">Metres. Below 0: as far as the target.</param>
    public void ChargeForward(float distance)
    {
        if (distance < 0) ChargeAtTarget(isPush: true);
        else Send(unit.Transform.Forward.OnGround().AtHeight(0), distance, true, true);
    }

    public void ChargeAtTarget(bool isPush)
    {
        if (unit.aihandler.Targeting.Target is { } target)
            Send(WayTo(target), ReachTo(target), isPush, isPush);
        else Send(unit.Transform.Forward.OnGround().AtHeight(0), 1, isPush, isPush);
    }

    public void ChargeAtFarthest()
    {
        var aim = unit.aihandler.Targeting;
        if (aim.Farthest == null) aim.Farthest = aim.FindFarthest();
        if (aim.Farthest is { Destroyed: false } far)
            Send(WayTo(far), SceneExtensions.Distance2D(Here, far.Transform.Position), true, true);
    }

    /// <summary>Lets the unit charge until it reaches its target or a wall in front of the target.</summary>
    public void ChargeUpToTarget()
    {
        if (unit.aihandler.Targeting.Target is not { } target) return;
        float distance = ReachTo(target);
        using var met = unit.Loop.RentList<Hit>();
        unit.Loop.Physics.Sweep(Here, unit.Transform.Forward, 0.5f, MathF.Max(0, distance - 0.5f), met);
        foreach (var hit in met)
            if (BattleContext.Field.CheckWall(hit.Collider)) distance = MathF.Min(distance, hit.Distance);
        Send(WayTo(target), distance, false, true);
    }

    public void Pull(List<SceneObject> targets)
    {
        foreach (var target in targets.ToArray()) Pull(target);
    }

    /// <summary>Pulls another unit to this one, unless the other unit resists.</summary>
    public void Pull(SceneObject? target)
    {
        if (target is not { Destroyed: false, ActiveInScene: true }
            || target.Get<StageAnimationHandler>() is not { } dragged || dragged.status.isDie())
        {
            return;
        }
        int roll = CommandDice.Percent();
        if (dragged.buffHandler.getBuffValue(Unit.BUFF_KIND.BUFF_PULLING_RESIST) > roll
            || dragged.script.resistance == Unit.RESISTANCE.PULLING)
        {
            dragged.CombatText.ShowBlocked(Unit.BUFF_KIND.BUFF_PULLING_RESIST);
            return;
        }
        dragged.ChargeMovement.Send(dragged.ChargeMovement.WayTo(unit.Object),
            SceneExtensions.Distance2D(target.Transform.Position, Here), true, true, isPulling: true);
    }

    public void Begin(ChargeCommand charge)
    {
        if (!unit.Object.ActiveInScene) return;
        unit.Transform.Position = charge.From;
        unit.ForcedMovement.Stop();
        var direction = AttackReach.Direction(Vector3.Zero, charge.Direction);
        this.charge = unit.Start(charging.With(charge with { Direction = direction }));
    }

    public void Stop()
    {
        unit.ForcedMovement.Stop(ref charge);
        IsCharging = false;
    }

    /// <summary>Ends the charge at the next physics step, without its final hit.</summary>
    public void GiveUp() => IsCharging = false;

    /// <summary>Returns the direction to another unit.</summary>
    Vector3 WayTo(SceneObject other) => AttackReach.Direction(Here, other.Transform.Position);

    /// <summary>Distance between the edges of two bodies.</summary>
    float ReachTo(SceneObject target)
    {
        float reach = target.Get<StageAnimationHandler>() is { } other ? unit.GetDistance(other) : 0;
        return reach > 0 ? reach : SceneExtensions.Distance2D(Here, target.Transform.Position);
    }

    void Send(Vector3 way, float distance, bool isDuringCollision, bool isCheckCollision, bool isPulling = false) =>
        Command.send(unit.Object, Command.Type.commandChargeAttack,
        new ChargeCommand(distance / Speed, way, Here, isDuringCollision, isCheckCollision, isPulling));

    IEnumerable<Wait> RunThrough(CoroutineArguments<ChargeCommand> arguments)
    {
        var (time, way, _, isDuringCollision, isCheckCollision, isPulling) = arguments.Value;
        struck.Clear();
        if (isPulling && unit.IsSuperMonster()) yield break;
        IsCharging = true;
        unit.SetRotation(Angles.Facing(way));
        for (float passed = 0; passed <= time; passed += Clock.StepLength)
        {
            if ((!isPulling && unit.isDebuffMove()) || Sweep(way, isCheckCollision && isDuringCollision, isPulling))
                break;
            if (!IsCharging) yield break; // A blow has ended the charge.
            if (LeavesSection(way * (Speed * Clock.StepLength))) break;
            unit.ForcedMovement.SetVelocity(way.X * Speed, 0, way.Z * Speed);
            yield return Wait.Step;
        }
        Sweep(way, isCheckCollision, isPulling);
        IsCharging = false;
        unit.ForcedMovement.Halt();
    }

    /// <summary>
    /// Whether the next step of the charge would leave the section. Needed because charging units pass through other
    /// bodies.
    /// </summary>
    bool LeavesSection(Vector3 step) =>
        BattleContext.Controller is { } controller && controller.IsInSectionRange(Here)
        && !controller.IsInSectionRange(Here + step);

    /// <summary>
    /// Hits the units in the path of the charge, and pushes those that were hit before. Returns true if a unit is too
    /// large to pass.
    /// </summary>
    bool Sweep(Vector3 way, bool isPush, bool isPulling)
    {
        using var met = unit.Loop.RentList<Hit>();
        unit.Loop.Physics.Sweep(Here, way, unit.Size.Width / 2, SweepLength, met);
        for (int i = 0; i < met.Count; i++)
        {
            var hit = met[i];
            if (hit.Owner == unit.Object) continue;
            if (hit.Owner.Get<StageAnimationHandler>() is not { script: not null } other) continue;
            if (hit.Distance > (unit.Size.Width + other.Size.Width) / 2) continue;
            if (other.PendingDamage.Break(unit.Object) || !isPush || isPulling) continue;
            if (struck.Contains(hit.Owner))
            {
                other.ForcedMovement.SendPush(unit.Object);
            }
            else
            {
                struck.Add(hit.Owner);
                other.PendingDamage.TakeCharge(unit.Object);
            }
            if (other.IsSuperMonster()) return true;
        }
        return false;
    }
}
