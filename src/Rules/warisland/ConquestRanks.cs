namespace Fablemarch.Rules;

/// <summary>Rules for the ranks of a conquest, from 0 for E to 5 for S.</summary>
public static class ConquestRanks
{
    /// <summary>Seconds that a conquest lasts, and seconds until it starts after all members are ready.</summary>
    public const int Length = 1200, Countdown = 6;

    /// <summary>How long an invitation can be answered.</summary>
    public static readonly TimeSpan InvitationTime = TimeSpan.FromMinutes(1);

    /// <summary>Highest number of players in a party.</summary>
    public const int PartySize = 5;

    /// <summary>Number of victories for the full reward. With fewer, the reward is proportional.</summary>
    public const int WinsForFullReward = 10;

    /// <summary>Action points at the start, and the highest number. A lost fight costs one.</summary>
    public const int StartActionPoints = 3, MaxActionPoints = 5;

    /// <summary>Places of this kind and above have a single boss and need one victory. The others need <see cref="Several"/>.</summary>
    const int Masters = 4, Several = 5;

    /// <summary>Gold for one action point, by rank.</summary>
    public static ReadOnlySpan<int> ActionPointPrices => [10000, 20000, 40000, 60000, 100000, 150000];

    /// <summary>Rank and tech that each of the five heroes needs, by rank of the conquest.</summary>
    public static ReadOnlySpan<int> RequiredLevels => [10, 20, 30, 40, 50, 70];

    public static int Highest => RequiredLevels.Length - 1;

    /// <summary>Number of victories that complete a place of that kind.</summary>
    public static int WinsFor(int stageKind) => stageKind >= Masters ? 1 : Several;
}
