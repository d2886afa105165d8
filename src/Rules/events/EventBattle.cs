namespace Fablemarch.Rules;

/// <summary>The kinds of battle that events count, as they number them. Lineups and daily counts
/// have numbers of their own, see <see cref="EventBattles"/>.</summary>
public enum EventBattle { None, World, League, Summon, Defence }
