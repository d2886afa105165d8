namespace Fablemarch.Rules;

/// <summary>
/// Achievements that a weekly mission can count, such as league victories. They don't depend on certain heroes or
/// enemies.
/// </summary>
public enum WorldMissionCounter { LEAGUE_WIN, DEFENCE_ROUND, SUMMON_PART, CHALLENGE_WIN, EXPLORATION_END,
    HEROES_PLAYED }
