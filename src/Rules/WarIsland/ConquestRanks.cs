namespace Fablemarch.Rules;

/// <summary>
/// Rules of the conquest (a map that a party of players fights through together). Its rank is the difficulty, from 0
/// for E to 5 for S.
/// </summary>
public static class ConquestRanks
{
    /// <summary>
    /// Length: duration of a conquest in seconds. Countdown: seconds until it starts after all members are ready.
    /// </summary>
    public const int Length = 1200, Countdown = 6;

    /// <summary>Time during which a player can accept an invitation to a party.</summary>
    public static readonly TimeSpan InvitationTime = TimeSpan.FromMinutes(1);

    /// <summary>Seconds for which the map shows a member's signal to the party, such as a call for help.</summary>
    public const int SignalSeconds = 30;

    /// <summary>Highest number of players in a party.</summary>
    public const int PartySize = 5;

    /// <summary>
    /// Number of victories for the full reward. With fewer victories, the reward is proportionally smaller.
    /// </summary>
    public const int WinsForFullReward = 10;

    /// <summary>
    /// Number of victories that finish the class, if the player stays until the end. This opens the next class.
    /// </summary>
    public const int WinsForClass = WinsForFullReward / 2;

    /// <summary>
    /// StartActionPoints: action points of a player at the start. MaxActionPoints: highest possible number. A lost
    /// fight costs one point.
    /// </summary>
    public const int StartActionPoints = 3, MaxActionPoints = 5;

    /// <summary>
    /// First kind of stage on the conquest map that has a single boss and needs one victory. Lower kinds need
    /// <see cref="WinsWithoutBoss"/> victories.
    /// </summary>
    const int FirstKindWithBoss = 4, WinsWithoutBoss = 5;

    /// <summary>
    /// Price in gold of one action point. The index is the difficulty of the conquest, from 0 for E to 5 for S.
    /// </summary>
    public static ReadOnlySpan<int> ActionPointPrices => [10000, 20000, 40000, 60000, 100000, 150000];

    /// <summary>
    /// Lowest value that both rank and tech of each of a player's five heroes must have. The index is the difficulty of
    /// the conquest, from 0 for E to 5 for S.
    /// </summary>
    public static ReadOnlySpan<int> RequiredLevels => [10, 20, 30, 40, 50, 70];

    /// <summary>Rank of all enemies. The index is the difficulty of the conquest, from 0 for E to 5 for S.</summary>
    public static ReadOnlySpan<int> EnemyRanks => [10, 20, 30, 40, 50, 70];

    /// <summary>
    /// Factor for the attack and health of all enemies but super monsters, by difficulty. It balances the equipment
    /// that heroes of this rank usually have.
    /// </summary>
    public static ReadOnlySpan<float> EnemyStrength => [1.1f, 1.4f, 1.85f, 2, 2.75f, 3.4f];

    /// <summary>
    /// Divisor for the health and attack of super monsters, which would otherwise be too strong for their rank.
    /// </summary>
    public const float SuperMonsterDivisor = 1.4f;

    public static int Highest => RequiredLevels.Length - 1;

    /// <summary>Number of victories that complete a stage of this kind on the conquest map.</summary>
    public static int WinsFor(int stageKind) => stageKind >= FirstKindWithBoss ? 1 : WinsWithoutBoss;
}
