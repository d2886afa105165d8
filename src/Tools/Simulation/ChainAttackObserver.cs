/*
 * Measures the chain attack in two steps. OnCommand notes time, victim and health when the command
 * is sent, and Update, called repeatedly during the battle, adds the health afterwards once the
 * effects are over. Update also sums up how long the button was there, and Seen joins both.
 */
namespace Fablemarch.Tools;

/// <summary>Records when the player could start his chain attack, and which effects it had.</summary>
sealed class ChainAttackObserver
{
    /// <summary>Seconds on the battle's clock after which the chain attack has had all its effects.</summary>
    const float EffectSeconds = 1;

    /// <summary>
    /// If the button is there for 3 seconds and later for 2, offered is 5 and longest stays 3.
    /// </summary>
    float offered, longest, now;
    StageUnitStatus? victim;
    BattleResult.ChainAttackUsage? told;
    bool isSettled;

    public BattleResult.ChainAttackUsage Seen => (told ?? new()) with { Offered = offered, Longest = longest };

    public void OnCommand(SceneObject unit, Command.Type type, CommandParameters said)
    {
        if (type != Command.Type.commandPlayChainAttack
            || ChainAttackCommand.Read(said) is not { IsForced: false } call)
        {
            return;
        }
        // Only attacks of the blue team on an existing target count.
        if (call.First.Unit.OrNull()?.Get<StageAIHandler>()!.IsBlueTeam() != true
            || call.Target.Unit.OrNull() is not { } target)
        {
            return;
        }
        victim = target.Get<StageUnitStatus>()!;
        told = new() { At = BattleContext.Clock.GetTime(), Victim = victim.getUnit().id,
            Before = SimulatedPlayer.LifeOf(victim), Team = Team() };
    }

    public void Update()
    {
        if (BattleContext.Display!.RaisedChainButton.OrNull() is { } button)
        {
            now += button.Clock.RealDelta;
            offered += button.Clock.RealDelta;
            longest = MathF.Max(longest, now);
        }
        else now = 0;
        // An attack at 40 s is settled from 41 s on, or earlier if the battle is over.
        if (told == null || isSettled
            || BattleContext.Clock.GetTime() < told.At + EffectSeconds && !BattleContext.IsOver)
        {
            return;
        }
        isSettled = true;
        told = told with { After = victim == null || victim.isDie() ? 0 : SimulatedPlayer.LifeOf(victim),
            TeamAfter = Team() };
    }

    /// <summary>
    /// Fallen heroes aren't filtered out, and an empty list would throw.
    /// </summary>
    static float Team() => BattleContext.Heroes.heroStatus.Average(SimulatedPlayer.LifeOf);
}
