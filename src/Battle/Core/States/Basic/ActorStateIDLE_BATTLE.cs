namespace Fablemarch.Battle;

/// <summary>State of a unit that stands between two actions of the fight. It looks around from time to time.</summary>
public sealed class ActorStateIDLE_BATTLE : ActorStateCore
{
    const float PauseSeconds = 2; // Seconds before the unit may look around. It does so every second time, by chance.

    public override bool IsTransition(ActorState target) => target is not (ActorState.INIT or ActorState.IDLE_BATTLE);

    public override ActorState GetState() => ActorState.IDLE_BATTLE;

    public override void Enter(CommandParameters parameters) => ShowIdle();

    protected override IEnumerable<Wait> Run()
    {
        if (actorFSMHandler.Clips.Search is not { } search) yield break;
        for (float roll = 0; ; roll = actorFSMHandler.Loop.VisualDice.Next())
        {
            yield return Wait.Seconds(PauseSeconds);
            if (roll >= 0.5f) continue;
            if (!Interlude.IsBusy(actorFSMHandler.Object)) actorFSMHandler.Clips.PlayAnew(search, 1);
            yield return Wait.Seconds(search.Length);
            // A gesture that has begun meanwhile goes on.
            actorFSMHandler.Clips.Change(actorFSMHandler.Clips.Idle, StopMode.SameLayer, 1);
        }
    }

    public override void OnExit() { }
}
