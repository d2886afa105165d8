/*
 * Shows the idle pose on entry and then lets a single frame pass; it may be left for any state but
 * INIT and IDLE itself.
 */
namespace Fablemarch.Battle;

/// <summary>Stands, outside the fight or held by a debuff.</summary>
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
