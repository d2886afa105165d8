using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Limits that a battle's result must not exceed, because anybody could send an invented log. Each limit is at least
/// twice what the strongest possible lineups reached in simulated battles, so an honest result is never refused.
/// </summary>
static class BattleLimits
{
    /// <summary>
    /// Minimum length in seconds of a won battle in a stage, and of one against another player's five heroes. 17 and 3
    /// were measured.
    /// </summary>
    public const int ShortestStage = 8, ShortestDuel = 1;

    /// <summary>
    /// Minimum length in seconds of a won Defence fight in a conquest. 11 were measured, because its waves follow each
    /// other at once.
    /// </summary>
    public const int ShortestConquestDefence = 5;

    /// <summary>Maximum number of enemies that can be defeated in a battle. No real battle has half as many.</summary>
    public const int MostEnemies = 200;

    /// <summary>
    /// How often the same enemy can be defeated in the log of one round. It can happen twice because a new enemy may
    /// take over the name.
    /// </summary>
    public const int KillsOfEnemy = 2;

    /// <summary>
    /// Damage: limit for the damage that heroes deal and take together, as a multiple of the enemies' total hit points
    /// without equipment. DamageASecond: what each second of the battle adds to this multiple. The last blow counts in
    /// full, and both sides heal. Measured were 2.7 in stages, and in matches at rank 99 at most 3.4 in the first
    /// minute and 5.6 after five.
    /// </summary>
    const double Damage = 5, DamageASecond = 0.05;

    /// <summary>
    /// Maximum hit points that a SuperMonster and its parts can lose in a second. 26,000 were measured.
    /// </summary>
    const int SummonDamage = 60_000;

    /// <summary>Maximum points for cards and kills in a round of Defence.</summary>
    const int RoundPoints = 10_000;

    /// <summary>
    /// Maximum time in the log of a battle, in seconds. Battles end after 300 seconds, but not between two sections.
    /// </summary>
    public const int LongestSeconds = 400;

    public static bool IsDamagePossible(long damage, double health, int seconds) =>
        damage <= health * (Damage + DamageASecond * seconds);

    /// <summary>
    /// Minimum time in seconds from the start of a battle to its result. Measured with <c>tools/simulate limits</c>,
    /// without the time for loading: 26 for a victory in a stage and 6.9 for a defeat, 8.9 in the League, 5.5 in
    /// Defence, 4.5 at the Tombstone, and 2 against a single beginner or a SuperMonster with hardly any health left.
    /// </summary>
    public static int SoonestResult(CurrentBattle.Kind mode, bool isWon) => mode switch
    {
        CurrentBattle.Kind.World => isWon ? 12 : 3,
        CurrentBattle.Kind.League => 4,
        CurrentBattle.Kind.Defence or CurrentBattle.Kind.Tombstone => 2,
        _ => 1,
    };

    /// <summary>Minimum length in seconds of a battle in which a SuperMonster has lost the given hit points.</summary>
    /// <param name="taken">Hit points that it lost.</param>
    public static int ShortestSummon(long taken) => (int)(taken / SummonDamage);

    /// <summary>
    /// Minimum length in seconds of a won Defence round. 11 to 17 were measured up to round 40, later 24 to 42.
    /// </summary>
    public static int ShortestRound(int round) => 4 + round / 12;

    /// <summary>
    /// Maximum points with which a round of Defence can end, in a run that began with the round <c>first</c>.
    /// </summary>
    /// <param name="first">The first round of the run.</param>
    public static double DefencePoints(WarIslandContent content, int first, int round)
    {
        // Points start again at 0 in each block.
        int begun = Math.Max(first, DefencePayout.BlockOf(round) * DefenceRounds.RoundsOfBlock + 1);
        // Ten damage are a point, so this allows ten for each hit point.
        return Enumerable.Range(begun, round - begun + 1).Sum(one => content.HealthOf(one) + RoundPoints);
    }

    /// <summary>
    /// Highest score that a battle against enemies with the given hit points can bring, see
    /// <see cref="BattlePoints.OfStage"/>.
    /// </summary>
    public static int HighestScore(double health, int level) =>
        BattlePoints.OfStage(seconds: 0, PlayerLimits.LineupSize, KillsOfEnemy * MostEnemies,
            (long)(health * (Damage + DamageASecond * LongestSeconds)), level);
}
