namespace Fablemarch.Rules;

/// <summary>
/// Converts the numbers that daily counts (from 0) and lineups (from 1) use for kinds of battle. Their order is world, league, defence, summon.
/// </summary>
public static class EventBattleNumbers
{
    static readonly EventBattleKind[] order = [EventBattleKind.World, EventBattleKind.League, EventBattleKind.Defence, EventBattleKind.Summon];

    public static EventBattleKind OfDay(int index) => index >= 0 && index < order.Length ? order[index] : EventBattleKind.None;

    /// <summary>The kind of battle that is fought with a kind of lineup, or None if events don't count it.</summary>
    public static EventBattleKind OfLineup(int kind) => OfDay(kind - 1);

    /// <summary>Index in the daily counts, or -1.</summary>
    public static int InDay(this EventBattleKind battle) => Array.IndexOf(order, battle);
}
