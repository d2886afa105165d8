/*
 * Plays nothing and requests no next state itself: its routine ends after one frame, and every
 * target but INIT is accepted.
 */
namespace Fablemarch.Battle;

/// <summary>State of a new or just revived unit.</summary>
public sealed class ActorStateINIT : ActorStateCore
{
    public override bool IsTransition(ActorState target) => target != ActorState.INIT;

    public override ActorState GetState() => ActorState.INIT;

    public override void Enter(CommandParameters parameters) { }

    protected override IEnumerable<Wait> Run()
    {
        yield return Wait.Frame;
    }

    public override void OnExit() { }
}
