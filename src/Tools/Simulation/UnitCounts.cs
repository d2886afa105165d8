namespace Fablemarch.Tools;

/// <summary>Numbers of units in a battle at one moment, by their state, and the current wave of enemies.</summary>
public readonly record struct UnitCounts(int Wave, int Shown, int Entering, int Fighting, int Fallen)
{
    /// <summary>
    /// Counts the units. Returns null outside the regular fight: before and after the battle, between its sections, and
    /// during stories and chain attacks.
    /// </summary>
    public static UnitCounts? Call()
    {
        if (BattleContext.Controller is not { isStart: true, isOver: false, isPlayingSection: false,
            isAllArrive: true, isEvent: false } controller)
        {
            return null;
        }
        if (BattleContext.Clock.GetTime() <= 0 || BattleContext.Field.chainAttackManager.isPlayingChainAttack)
            return null;
        using var units = controller.Loop.RentList<SceneObject>();
        BattleContext.Units.getAll(true, units);
        var counts = new UnitCounts { Wave = controller.getWave(), Shown = units.Count };
        foreach (var unit in units)
        {
            var mind = unit.Get<StageAIHandler>()!;
            counts = counts with
            {
                Entering = counts.Entering + (mind.isStartMobMove ? 1 : 0),
                Fighting = counts.Fighting + (mind.isAIStart ? 1 : 0),
                Fallen = counts.Fallen + (unit.Get<StageUnitStatus>()!.isEnd() ? 1 : 0),
            };
        }
        return counts;
    }
}
