namespace Fablemarch.Rules;

/// <summary>What kind of favour a guide asks for in a week.</summary>
public static class WorldMissionKind
{
    // Victories with a hero of that part, sex, race or way to fight.
    public const int HeroLineupFeature = 1, HeroLineupSex = 2, HeroLineupRace = 3, HeroLineupPattern = 6;

    /// <summary>Enemies of some kinds are beaten.</summary>
    public const int UnitKill = 4;

    /// <summary>One of <see cref="WorldMissionCounter"/>.</summary>
    public const int BattleConcept = 5;
}
