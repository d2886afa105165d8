namespace Fablemarch.Battle;

/// <summary>
/// State of a unit that enters the battlefield. Optional parameters: speed of the animation, and whether it repeats.
/// </summary>
public sealed class ActorStateCOME : ActorStateCore
{
    public override bool IsTransition(ActorState target) => target != ActorState.INIT;

    public override ActorState GetState() => ActorState.COME;

    public override void Enter(CommandParameters parameters)
    {
        actorFSMHandler.soundHandler.Come(actorFSMHandler.herodata);
        if (actorFSMHandler.Clips.Come is not { } come) return;
        var (speed, loops) = parameters.Length < 2 ? (1, false) : (parameters.Float(0), parameters.Flag(1));
        come.Wrap = loops ? Wrap.Loop : Wrap.Once;
        actorFSMHandler.Clips.PlayAnew(come, speed);
    }

    protected override IEnumerable<Wait> Run()
    {
        yield break;
    }

    public override void OnExit() { }
}
