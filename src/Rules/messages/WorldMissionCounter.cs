namespace Fablemarch.Rules;

/// <summary>Conditions of weekly missions that don't concern certain heroes or enemies.</summary>
public enum WorldMissionCounter { LEAGUE_WIN, DEFENCE_ROUND, SUMMON_PART, CHALLENGE_WIN, EXPLORATION_END, HEROES_PLAYED }
