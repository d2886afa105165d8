namespace Fablemarch.Rules;

/// <summary>What it takes: every page of the events shows these.</summary>
public static class EventThresholds
{
    /// <summary>Scraps of the treasure map, for each place where something lies.</summary>
    public static IReadOnlyList<int> TreasureHuntPoints { get; } = [100, 500, 1000];

    /// <summary>Minutes by the lamp in a day.</summary>
    public static IReadOnlyList<int> PlayMinutes { get; } = [10, 20, 30, 40, 50, 60];

    /// <summary>Points for each ware of the captain.</summary>
    public static IReadOnlyList<int> JoeTradePoints { get; } = [100, 100, 100, 2000, 2000, 2000];

    /// <summary>From this ware on there are only so many.</summary>
    public const int FirstScarce = 3, MostScarce = 20;

    /// <summary>Patches for a field of the quilt, and its rows and columns.</summary>
    public const int BingoPointsPerCell = 2, Lines = 6;

    /// <summary>How many of a ware the player can still have for his points.</summary>
    public static int Left(int ware, int points, int bought) =>
        Math.Min(points / JoeTradePoints[ware], ware < FirstScarce ? int.MaxValue : MostScarce - bought);
}
