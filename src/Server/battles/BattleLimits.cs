using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Limits for the result of a battle. The game writes the log, but anybody can write one. Each limit leaves at least twice what the strongest lineups
/// reached in simulated battles: heroes of rank and tech 99 with the best equipment. An honest result is never refused.
/// </summary>
static class BattleLimits
{
    /// <summary>The most enemies that can fall. No battle has half as many.</summary>
    public const int Enemies = 200;

    /// <summary>How often an enemy can fall in the log of one round: once more when another enemy takes its place under the same name.</summary>
    public const int KillsOfEnemy = 2;

    /// <summary>
    /// Damage that heroes deal and take, for each hit point of the enemies: 2.7 were measured. It may be more than 1, because the last blow
    /// counts in full and both sides heal. The longer they heal, the more it may be.
    /// </summary>
    const double Damage = 5, DamageASecond = 0.05;

    /// <summary>Hit points that a colossal and its parts lose in a second: 26,000 were measured.</summary>
    const int HuntDamage = 60_000;

    /// <summary>The most points for cards and kills in a round of Defence.</summary>
    const int RoundPoints = 10_000;

    /// <summary>Rounds on one field of Defence. The next field begins with 0 points.</summary>
    const int Block = 10;

    public static bool IsDamagePossible(long damage, double health, int seconds) => damage <= health * (Damage + DamageASecond * seconds);

    /// <summary>The fewest seconds for a try against a colossal.</summary>
    /// <param name="taken">Hit points that it lost.</param>
    public static int ShortestHunt(long taken) => (int)(taken / HuntDamage);

    /// <summary>The fewest seconds in which a round of Defence is won: 11 to 17 were measured up to round 40, later 24 to 42.</summary>
    public static int ShortestRound(int round) => 4 + round / 12;

    /// <summary>The most points that a round of Defence can end with.</summary>
    /// <param name="first">The first round of the run.</param>
    public static double DefencePoints(WarIslandContent content, int first, int round)
    {
        int begun = Math.Max(first, (round - 1) / Block * Block + 1);
        return Enumerable.Range(begun, round - begun + 1).Sum(one => content.HealthOf(one) + RoundPoints); // Ten damage are a point, so this allows ten for each hit point.
    }
}
