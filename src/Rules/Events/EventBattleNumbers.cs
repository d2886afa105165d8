namespace Fablemarch.Rules;

/// <summary>
/// Converts between the different numbers for a battle mode in events, daily counts (from 0) and lineups (from 1). The
/// order is world, league, defence, summon.
/// </summary>
public static class EventBattleNumbers
{
    static readonly EventBattleKind[] order = [EventBattleKind.World, EventBattleKind.League, EventBattleKind.Defence,
        EventBattleKind.Summon];

    public static EventBattleKind OfDay(int index) =>
        index >= 0 && index < order.Length ? order[index] : EventBattleKind.None;

    /// <summary>Battle mode for a kind of lineup, or None if events don't count this mode.</summary>
    public static EventBattleKind OfLineup(int kind) => OfDay(kind - 1);

    /// <summary>Index of a battle mode in the daily counts, or -1.</summary>
    public static int InDay(this EventBattleKind battle) => Array.IndexOf(order, battle);
}
