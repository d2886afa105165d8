namespace Fablemarch.Rules;

/// <summary>The kinds of battle that events count, as they number them. Lineups and daily counts
/// have numbers of their own, see <see cref="EventBattleNumbers"/>.</summary>
public enum EventBattleKind { None, World, League, Summon, Defence }
