/*
 * Moves a unit in a straight line for a fixed time, pushing others aside, or drags others towards
 * this unit. The public starters work out a direction and a distance and pass them to SendCharge,
 * which sends a command; commandChargeAttack reads it, puts the unit back at the sent starting
 * place and starts the run. RunThrough then moves it step by step while Sweep looks ahead. The two
 * collision flags decide whether Sweep pushes on the way, only at the end, or not at all. A pull
 * is the same run, sent by the unit that is dragged.
 */
namespace Fablemarch.Game;

// Runs through the enemies, and pulls that drag others here the same way.
public partial class StageAnimationHandler
{
    const float SweepLength = 2;

    /// <summary>
    /// Those already pushed in the current run: first contact calls push, later contact SendPush.
    /// RunThrough empties it at the start.
    /// </summary>
    readonly List<SceneObject> collisionList = new(8);
    readonly Steps<Charge> charging;
    Routine? coChargeAttack;

    /// <summary>Of charges, pulls and pushes, a second.</summary>
    public float chargeSpeed { get; set; } = 42;

    /// <summary>
    /// RunThrough raises it and reads it again after each sweep, so clearing it from outside ends
    /// the run without the closing sweep.
    /// </summary>
    public bool isCharging { get; set; }

    /// <param name="dist">Below 0: to the target.</param>
    public void chargeAttack(float dist)
    {
        if (dist < 0) ChargeTarget(true);
        else SendCharge(Transform.Forward.OnGround().AtHeight(0), dist, true, true);
    }

    public void chargeNoKnockBackAttack() => ChargeTarget(false);

    public void chargeAttackFarEnemy()
    {
        var mind = aihandler;
        if (mind.mostFarTarget == null) mind.mostFarTarget = mind.GetMostFarTarget();
        if (mind.mostFarTarget is { Destroyed: false } far) SendCharge(Way(Transform.Position, far.Transform.Position), SceneExtensions.Distance2D(Transform.Position, far.Transform.Position), true, true);
    }

    /// <summary>Up to the target, but not through a wall.</summary>
    public void CollisionAttack()
    {
        if (aihandler.target is not { Destroyed: false } target) return;
        float distance = ReachTo(target);
        using var met = Loop.Borrow<Hit>();
        // The sweep has a radius of 0.5 and so ends 0.5 short of the distance. The nearest wall
        // then sets the length: with the target at 6 and a wall at 4, the charge is 4 long.
        Loop.Ground.Sweep(Transform.Position, Transform.Forward, 0.5f, MathF.Max(0, distance - 0.5f), met);
        foreach (var hit in met)
            if (Battle.Field.CheckWall(hit.Collider)) distance = MathF.Min(distance, hit.Distance);
        SendCharge(Way(Transform.Position, target.Transform.Position), distance, false, true);
    }

    public void pulling(List<SceneObject> targets)
    {
        // Goes through a copy, so the list may change while its members are pulled.
        foreach (var target in targets.ToArray()) pulling(target);
    }

    public void pulling(SceneObject? target)
    {
        if (target is not { Destroyed: false, ActiveInScene: true } || target.Get<StageAnimationHandler>() is not { } dragged || dragged.status.isDie()) return;
        int roll = Rolls.Percent();
        // A resistance of 30 holds against a roll of 29, but not against 30.
        if (dragged.buffHandler.getBuffValue(Unit.BUFF_KIND.BUFF_PULLING_RESIST) > roll || dragged.script.resistance == Unit.RESISTANCE.PULLING)
        {
            dragged.SetBuffText((int)Unit.BUFF_KIND.BUFF_PULLING_RESIST);
            return;
        }
        var (from, to) = (target.Transform.Position, Transform.Position);
        dragged.SendCharge(Way(from, to), SceneExtensions.Distance2D(from, to), true, true, isPulling: true);
    }

    public virtual void commandChargeAttack(Parameters parameters)
    {
        var charge = Game.Charge.Read(parameters);
        if (!Object.ActiveInScene) return;
        Transform.Position = charge.From;
        StopForces();
        coChargeAttack = Start(charging.With(charge with { Way = Way(Vector3.Zero, charge.Way) }));
    }

    public void StopCharge()
    {
        StopForce(ref coChargeAttack);
        // The stopped routine no longer reaches its own reset of the flag.
        isCharging = false;
    }

    void ChargeTarget(bool isPush)
    {
        if (aihandler.target is { Destroyed: false } target) SendCharge(Way(Transform.Position, target.Transform.Position), ReachTo(target), isPush, isPush);
        else SendCharge(Transform.Forward.OnGround().AtHeight(0), 1, isPush, isPush);
    }

    float ReachTo(SceneObject target)
    {
        float reach = target.Get<StageAnimationHandler>() is { } other ? GetDistance(other) : 0;
        return reach > 0 ? reach : SceneExtensions.Distance2D(Transform.Position, target.Transform.Position);
    }

    /// <summary>
    /// The distance travels as a time: 21 at a speed of 42 gives 0.5 seconds. RunThrough multiplies
    /// by the speed again, so changing chargeSpeed in between changes the ground covered.
    /// </summary>
    void SendCharge(Vector3 way, float distance, bool isDuringCollision, bool isCheckCollision, bool isPulling = false) =>
        Command.send(Object, Command.Type.commandChargeAttack, new Charge(distance / chargeSpeed, way, Transform.Position, isDuringCollision, isCheckCollision, isPulling));

    IEnumerable<Wait> RunThrough(Given<Charge> given)
    {
        var (time, way, _, isDuringCollision, isCheckCollision, isPulling) = given.Value;
        collisionList.Clear();
        if (isPulling && IsSuperMonster()) yield break;
        isCharging = true;
        SetRotation(Angles.Facing(way));
        // The time passed starts at 0 and may equal the limit, so a distance of 0 still gets one
        // step.
        for (float passed = 0; passed <= time; passed += Clock.StepLength)
        {
            // Leaving by break still brings the closing sweep. Debuffs on movement end a charge,
            // but not a pull.
            if ((!isPulling && isDebuffMove()) || Sweep(way, isCheckCollision && isDuringCollision, isPulling)) break;
            if (!isCharging) yield break; // Somebody has stopped it with a blow.
            if (LeavesSection(way * (chargeSpeed * Clock.StepLength))) break;
            SetVelocity(way.X * chargeSpeed, 0, way.Z * chargeSpeed);
            yield return Wait.Step;
        }
        Sweep(way, isCheckCollision, isPulling);
        isCharging = false;
        SetVelocityZero();
    }

    /// <summary>A charge passes through bodies, and without this through the edge of the field.</summary>
    bool LeavesSection(Vector3 step) =>
        Battle.Controller is { Destroyed: false } controller && controller.IsInSectionRange(Transform.Position) && !controller.IsInSectionRange(Transform.Position + step);

    /// <summary>Strikes and pushes whoever is in the way; true when that one is too large to pass.</summary>
    bool Sweep(Vector3 way, bool isPush, bool isPulling)
    {
        using var met = Loop.Borrow<Hit>();
        Loop.Ground.Sweep(Transform.Position, way, colliderXSize / 2, SweepLength, met);
        for (int i = 0; i < met.Count; i++)
        {
            var hit = met[i];
            // Counts as contact up to half of both widths together: 1 and 2 meet within 1.5.
            if (hit.Owner == Object || hit.Owner.Get<StageAnimationHandler>() is not { script: not null } other || hit.Distance > (colliderXSize + other.colliderXSize) / 2) continue;
            // The call to pushObject stands first and so runs for each body in reach, even in a
            // pull or a charge that pushes nobody.
            if (other.pushObject(Object) || !isPush || isPulling) continue;
            if (collisionList.Contains(hit.Owner))
            {
                other.SendPush(Object);
            }
            else
            {
                collisionList.Add(hit.Owner);
                other.push(Object);
            }
            if (other.IsSuperMonster()) return true;
        }
        return false;
    }
}
