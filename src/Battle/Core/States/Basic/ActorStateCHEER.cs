/*
 * Starts the cheer clip on entry, then changes to idle after the seconds that
 * EntranceAnimations.Cheer returns.
 */
namespace Fablemarch.Battle;

/// <summary>State of a unit that cheers after a victory.</summary>
public sealed class ActorStateCHEER : ActorStateCore
{
    /// <summary>
    /// Even DAMAGE and DEATH are refused; only IDLE, which Run requests, passes.
    /// </summary>
    public override bool IsTransition(ActorState target) => target == ActorState.IDLE;

    public override ActorState GetState() => ActorState.CHEER;

    public override void Enter(CommandParameters parameters)
    {
        // Without this clip, Run still decides when the state ends.
        if (actorFSMHandler.Clips.Cheer is not { } cheer) return;
        if (LastBlow.IsHeldBy(actorFSMHandler)) LastBlow.BlendInto(actorFSMHandler, cheer);
        else actorFSMHandler.Clips.PlayAnew(cheer, 1);
    }

    protected override IEnumerable<Wait> Run()
    {
        yield return Wait.Seconds(actorFSMHandler.EntranceAnimations.Cheer());
        ChangeTo(ActorState.IDLE);
    }

    public override void OnExit() { }
}
