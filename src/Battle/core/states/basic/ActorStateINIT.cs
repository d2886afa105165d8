/*
 * Does nothing on entry or exit and lets a single frame pass; INIT is the one target it refuses,
 * so IDLE is open from here.
 */
namespace Fablemarch.Battle;

/// <summary>Just made, or just back from the dead.</summary>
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
