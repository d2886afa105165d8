using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Battle;

/// <summary>Tracks what prevents a unit from moving or acting: debuffs, and summoned units that hold it.</summary>
sealed class CrowdControl(StageAnimationHandler unit)
{
    bool wasHeld, fellAsleep;

    /// <summary>Number of summoned units that hold this unit at its position.</summary>
    public int Pins { get; private set; }

    /// <summary>The enemy that has provoked this unit, which is forced to attack it. Null for none.</summary>
    public SceneObject? Provoker { get; private set; }

    public bool IsHeld => Pins > 0 || Has(BUFF_SLEEP) || Has(BUFF_DONT_MOVE) || Has(BUFF_FEAR) || Has(BUFF_STUN);

    public bool Has(Unit.BUFF_KIND kind) => unit.buffHandler != null && unit.buffHandler.getBuffExist(kind);

    public void Pin()
    {
        unit.aihandler.Movement.StandAside();
        unit.ForcedMovement.Halt();
        Pins++;
        Update();
    }

    public void Unpin()
    {
        Pins = Math.Max(0, Pins - 1);
        Update();
    }

    public void UnpinAll()
    {
        Pins = 0;
        Update();
    }

    /// <summary>Stops the unit while a debuff holds it, and lets it walk on when no debuff does any more.</summary>
    public void Update()
    {
        bool was = wasHeld;
        (wasHeld, fellAsleep) = (IsHeld, Has(BUFF_SLEEP));
        if (unit.isDebuffMove()) unit.aihandler.Movement.Stop();
        else if (was) unit.aihandler.Movement.Start();
    }

    /// <summary>Plays the walking animation, unless a debuff holds the unit.</summary>
    public void Walk(float speed)
    {
        if (!IsHeld) unit.playDoMove(speed);
    }

    public void UpdateAndFlee()
    {
        Update();
        if (Has(BUFF_FEAR)) unit.buffHandler.DoFearRun();
    }

    public void Flee(float seconds, SceneObject from)
    {
        if (unit.status.isDie()) return;
        Update();
        if (unit.Object.ActiveInScene) unit.SetState(ActorState.FEARRUN, [seconds, from]);
    }

    /// <summary>Makes the unit attack another one.</summary>
    /// <param name="by">Null when the provocation ends.</param>
    public void Provoke(SceneObject? by)
    {
        Provoker = by;
        unit.aihandler.retargeting();
    }

    /// <summary>
    /// Wakes a sleeping unit that is hit. A unit that fell asleep while lying on the ground sleeps on until it has
    /// stood up.
    /// </summary>
    public void Wake()
    {
        if (!fellAsleep) return;
        fellAsleep = false;
        unit.buffHandler.Actives.Wake();
    }

    /// <summary>Plays the idle animation of a unit that is stunned, asleep or unable to move.</summary>
    public void Show()
    {
        if (unit.status.isDie() || unit.IsPlayKnock()) return;
        Update();
        if (unit.NowActorState != ActorState.FEARRUN && (Has(BUFF_STUN) || Has(BUFF_SLEEP) || Has(BUFF_DONT_MOVE)))
            unit.playIdle();
    }
}
