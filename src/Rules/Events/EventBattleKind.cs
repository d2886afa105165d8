namespace Fablemarch.Rules;

/// <summary>
/// Battle modes that count for events, with the numbers that events use. Lineups and daily counts use other numbers,
/// see <see cref="EventBattleNumbers"/>.
/// </summary>
public enum EventBattleKind { None, World, League, Summon, Defence }
