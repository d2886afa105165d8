namespace Fablemarch.Rules;

public static class TreasureShipPrices
{
    /// <summary>Balls of yarn for a pull.</summary>
    public const int Pull = 100;

    /// <summary>The captain's points and golden yarn for his deal.</summary>
    public const int Points = 200, BallSuper = 5;
}
