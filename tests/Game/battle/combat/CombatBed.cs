namespace Fablemarch.Game.Tests;

/// <summary>A hero of each side, who stand and do nothing of themselves.</summary>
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
        foreach (var unit in (SceneObject[])[Blue, Red]) Ready(unit);
    }

    protected static StageAnimationHandler Acts(SceneObject unit) => unit.Get<StageAnimationHandler>()!;

    protected static int HP(SceneObject unit) => unit.Get<StageUnitStatus>()!.GetCurrentHP();

    protected static ActorState State(SceneObject unit) => Acts(unit).GetNowState();

    /// <summary>Its mind is awake but paused, so that it can be struck and moved.</summary>
    protected static void Ready(SceneObject unit)
    {
        var mind = unit.Get<StageAIHandler>()!;
        mind.startAI();
        mind.isPause = true;
        Acts(unit).playIdle();
    }

    /// <summary>What a blow of that size takes off.</summary>
    protected static int Strike(SceneObject victim, SceneObject attacker, int damage)
    {
        int before = HP(victim);
        Acts(victim).playDamageEvent(attacker, damage, isMelee: true, isCritical: false);
        return before - HP(victim);
    }

    protected static void KnockDown(SceneObject victim, SceneObject attacker, float distance = 0) => Acts(victim).SendKnockDown(attacker, distance);

    protected void Kill(SceneObject victim, SceneObject attacker)
    {
        Strike(victim, attacker, HP(victim));
        Seconds(FrameTime);
    }
}
