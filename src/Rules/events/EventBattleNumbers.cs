namespace Fablemarch.Rules;

/// <summary>Everywhere but in events the order is tales, matches, bridges, colossals: from 0 in daily counts, from 1 in lineups.</summary>
public static class EventBattleNumbers
{
    static readonly EventBattleKind[] order = [EventBattleKind.World, EventBattleKind.League, EventBattleKind.Defence, EventBattleKind.Summon];

    public static EventBattleKind OfDay(int index) => index >= 0 && index < order.Length ? order[index] : EventBattleKind.None;

    /// <summary>What is fought with a kind of lineup; nothing for those that no event counts.</summary>
    public static EventBattleKind OfLineup(int kind) => OfDay(kind - 1);

    /// <summary>Its place among the daily counts; -1 for none.</summary>
    public static int InDay(this EventBattleKind battle) => Array.IndexOf(order, battle);
}
