namespace Fablemarch.Game.Tests;

/// <summary>A battle with one hero of each side. Their AI is paused.</summary>
public abstract class CombatBed : BuffBed
{
    protected const int Mob = 201, Keg = 302;

    protected SceneObject Blue { get; private set; } = null!;
    protected SceneObject Red { get; private set; } = null!;

    [SetUp]
    public void PlaceBoth()
    {
        (Blue, Red) = (Place(Siegfried, true, 8, 7), Place(Joan, false, 11, 7));
        Seconds(FrameTime);
        foreach (var unit in (SceneObject[])[Blue, Red]) PauseAI(unit);
    }

    protected static StageAnimationHandler AnimationHandler(SceneObject unit) => unit.Get<StageAnimationHandler>()!;

    protected static int HP(SceneObject unit) => unit.Get<StageUnitStatus>()!.GetCurrentHP();

    protected static ActorState State(SceneObject unit) => AnimationHandler(unit).GetNowState();

    /// <summary>Starts and then pauses the AI, so that the unit can be hit and moved.</summary>
    protected static void PauseAI(SceneObject unit)
    {
        var ai = unit.Get<StageAIHandler>()!;
        ai.startAI();
        ai.isPause = true;
        AnimationHandler(unit).playIdle();
    }

    /// <summary>Lets a unit take damage and returns the health that it has lost.</summary>
    protected static int Hit(SceneObject victim, SceneObject attacker, int damage)
    {
        int before = HP(victim);
        AnimationHandler(victim).playDamageEvent(attacker, damage, isMelee: true, isCritical: false);
        return before - HP(victim);
    }

    protected static void KnockDown(SceneObject victim, SceneObject attacker, float distance = 0) =>
        AnimationHandler(victim).SendKnockDown(attacker, distance);

    protected void Kill(SceneObject victim, SceneObject attacker)
    {
        Hit(victim, attacker, HP(victim));
        Seconds(FrameTime);
    }
}
