namespace Fablemarch.Rules;

/// <summary>
/// Kinds of battle that events count, with the numbers that events use. Lineups and daily counts have other numbers, see
/// <see cref="EventBattleNumbers"/>.
/// </summary>
public enum EventBattleKind { None, World, League, Summon, Defence }
