namespace Fablemarch.Lobby;

/// <summary>Who takes part in a fight at one moment. A frame that leaves it as it was is a steady one:
/// nobody enters, joins, falls or leaves, and no section begins.</summary>
public readonly record struct Roll(int Wave, int Shown, int Entering, int Fighting, int Fallen)
{
    /// <summary>None before and after the fight, between its sections, and while a story or an ending is told.</summary>
    public static Roll? Call()
    {
        if (Battle.Controller is not { Destroyed: false, isStart: true, isOver: false, isPlayingSection: false, isAllArrive: true, isEvent: false } controller)
            return null;
        if (Battle.Clock.GetTime() <= 0 || Battle.Field.chainAttackManager.isPlayingChainAttack) return null;
        using var units = controller.Loop.Borrow<SceneObject>();
        Battle.Units.getAll(true, units);
        var roll = new Roll { Wave = controller.getWave(), Shown = units.Count };
        foreach (var unit in units)
        {
            var mind = unit.Get<StageAIHandler>()!;
            roll = roll with
            {
                Entering = roll.Entering + (mind.isStartMobMove ? 1 : 0),
                Fighting = roll.Fighting + (mind.isAIStart ? 1 : 0),
                Fallen = roll.Fallen + (unit.Get<StageUnitStatus>()!.isEnd() ? 1 : 0),
            };
        }
        return roll;
    }
}
