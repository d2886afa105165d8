namespace Fablemarch.Rules;

/// <summary>Points and times that a player needs for the rewards of events.</summary>
public static class EventThresholds
{
    /// <summary>Points needed for each reward of the treasure hunt.</summary>
    public static IReadOnlyList<int> TreasureHuntPoints { get; } = [100, 500, 1000];

    /// <summary>
    /// Minutes of play in a day that are needed for each reward of the monitoring robot, a daily event.
    /// </summary>
    public static IReadOnlyList<int> PlayMinutes { get; } = [10, 20, 30, 40, 50, 60];

    /// <summary>Price in points of each item that the trader Joe offers.</summary>
    public static IReadOnlyList<int> JoeTradePoints { get; } = [100, 100, 100, 2000, 2000, 2000];

    /// <summary>
    /// FirstScarce: index of the first item that Joe sells only in a limited number, like all items after it.
    /// MostScarce: that number.
    /// </summary>
    public const int FirstScarce = 3, MostScarce = 20;

    /// <summary>
    /// BingoPointsPerCell: price in points of a cell on the bingo card. Lines: number of the card's rows and columns
    /// together.
    /// </summary>
    public const int BingoPointsPerCell = 2, Lines = 6;

    /// <summary>Number of pieces of an item that the player can still buy from Joe with the given points.</summary>
    public static int Left(int ware, int points, int bought) =>
        Math.Min(points / JoeTradePoints[ware], ware < FirstScarce ? int.MaxValue : MostScarce - bought);
}
