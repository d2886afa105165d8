namespace Fablemarch.Battle;

/// <summary>State of a walking unit. Parameter: speed.</summary>
public sealed class ActorStateMOVE : ActorStateCore
{
    public override bool IsTransition(ActorState target) => target != ActorState.INIT;

    public override ActorState GetState() => ActorState.MOVE;

    public override void Enter(CommandParameters parameters) { }

    protected override IEnumerable<Wait> Run()
    {
        if (actorFSMHandler.Clips.Move is not { } move) yield break;
        move.Speed = UnitClips.WalkingPace(parameters.Float(0));
        // A walking unit enters this state again in each frame, which must not end its gesture.
        if (!move.On || !Interlude.IsBusy(actorFSMHandler.Object)) actorFSMHandler.PlayAnimation(move, StopMode.All);
    }

    public override void OnExit() { }
}
