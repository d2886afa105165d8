namespace Fablemarch.Rules;

/// <summary>Kinds of weekly missions.</summary>
public static class WorldMissionKind
{
    // Missions to win battles with at least one hero of a feature, sex, race or attack pattern, which says whom he
    // attacks first.
    public const int HeroLineupFeature = 1, HeroLineupSex = 2, HeroLineupRace = 3, HeroLineupPattern = 6;

    /// <summary>Mission to defeat enemies of certain kinds.</summary>
    public const int UnitKill = 4;

    /// <summary>Mission to reach a count of a <see cref="WorldMissionCounter"/>.</summary>
    public const int BattleConcept = 5;
}
