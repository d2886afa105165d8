namespace Fablemarch.Rules;

/// <summary>Points and times that the rewards of events need.</summary>
public static class EventThresholds
{
    /// <summary>Points for each reward of the treasure hunt.</summary>
    public static IReadOnlyList<int> TreasureHuntPoints { get; } = [100, 500, 1000];

    /// <summary>Minutes of play in a day for each reward of the monitoring robot.</summary>
    public static IReadOnlyList<int> PlayMinutes { get; } = [10, 20, 30, 40, 50, 60];

    /// <summary>Price in points of each item that Joe trades.</summary>
    public static IReadOnlyList<int> JoeTradePoints { get; } = [100, 100, 100, 2000, 2000, 2000];

    /// <summary>Index of the first item of Joe's trade with a limited number, and that number.</summary>
    public const int FirstScarce = 3, MostScarce = 20;

    /// <summary>Points for a cell of the bingo, and its number of rows and columns.</summary>
    public const int BingoPointsPerCell = 2, Lines = 6;

    /// <summary>How many pieces of an item the player can still buy.</summary>
    public static int Left(int ware, int points, int bought) =>
        Math.Min(points / JoeTradePoints[ware], ware < FirstScarce ? int.MaxValue : MostScarce - bought);
}
