using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Battle;

/// <summary>What holds a fighter: its buffs, and those who stand on it.</summary>
sealed class CrowdControl(StageAnimationHandler unit)
{
    bool wasHeld, fellAsleep;

    /// <summary>How many summons pin it where it stands.</summary>
    public int Pins { get; private set; }

    /// <summary>Whom it has to fight.</summary>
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

    /// <summary>Whoever is held stops, and walks on once nothing holds him any more.</summary>
    public void Update()
    {
        bool was = wasHeld;
        (wasHeld, fellAsleep) = (IsHeld, Has(BUFF_SLEEP));
        if (unit.isDebuffMove()) unit.aihandler.Movement.Stop();
        else if (was) unit.aihandler.Movement.Start();
    }

    /// <summary>Walks, unless something holds it.</summary>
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

    /// <param name="by">Nobody once it is over.</param>
    public void Provoke(SceneObject? by)
    {
        Provoker = by;
        unit.aihandler.retargeting();
    }

    /// <summary>A blow wakes up who fell asleep on his feet; who was put to sleep on the ground sleeps on until he has been up.</summary>
    public void Wake()
    {
        if (!fellAsleep) return;
        fellAsleep = false;
        unit.buffHandler.Actives.Wake();
    }

    /// <summary>Stands there as it should who is held.</summary>
    public void Show()
    {
        if (unit.status.isDie() || unit.IsPlayKnock()) return;
        Update();
        if (unit.NowActorState != ActorState.FEARRUN && (Has(BUFF_STUN) || Has(BUFF_SLEEP) || Has(BUFF_DONT_MOVE))) unit.playIdle();
    }
}
