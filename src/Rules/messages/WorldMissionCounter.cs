namespace Fablemarch.Rules;

/// <summary>What a guide may ask for in a week beside victories with certain heroes and over certain enemies.</summary>
public enum WorldMissionCounter { LEAGUE_WIN, DEFENCE_ROUND, SUMMON_PART, CHALLENGE_WIN, EXPLORATION_END, HEROES_PLAYED }
