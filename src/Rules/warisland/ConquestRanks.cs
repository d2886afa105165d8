namespace Fablemarch.Rules;

/// <summary>The classes of a march together, from 0 for E to 5 for S.</summary>
public static class ConquestRanks
{
    /// <summary>In seconds. Once everybody is ready the drum still beats for six.</summary>
    public const int Length = 1200, Countdown = 6;

    /// <summary>So many meet at a fire.</summary>
    public const int PartySize = 5;

    /// <summary>Whoever wins so many fights has earned a whole share: twenty minutes hold no more.</summary>
    public const int WinsForFullReward = 10;

    /// <summary>A lost fight costs one. Nobody sets out without any.</summary>
    public const int StartActionPoints = 3, MaxActionPoints = 5;

    /// <summary>From this kind of place on there is one master to beat; the others want several victories.</summary>
    const int Masters = 4, Several = 5;

    /// <summary>The gold that gives back one of one's feet.</summary>
    public static ReadOnlySpan<int> ActionPointPrices => [10000, 20000, 40000, 60000, 100000, 150000];

    /// <summary>The rank and the craft that each of the five needs.</summary>
    public static ReadOnlySpan<int> RequiredLevels => [10, 20, 30, 40, 50, 70];

    public static int Highest => RequiredLevels.Length - 1;

    /// <summary>How many victories finish a place of that kind.</summary>
    public static int WinsFor(int stageKind) => stageKind >= Masters ? 1 : Several;
}
