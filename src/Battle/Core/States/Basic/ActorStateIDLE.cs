namespace Fablemarch.Battle;

/// <summary>State of a unit that stands still outside of the fight, or because of a debuff.</summary>
public sealed class ActorStateIDLE : ActorStateCore
{
    public override bool IsTransition(ActorState target) => target is not (ActorState.INIT or ActorState.IDLE);

    public override ActorState GetState() => ActorState.IDLE;

    public override void Enter(CommandParameters parameters) => ShowIdle();

    protected override IEnumerable<Wait> Run()
    {
        yield return Wait.Frame;
    }

    public override void OnExit() { }
}
