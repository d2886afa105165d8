namespace Fablemarch.Rules;

public static class TreasureShipPrices
{
    /// <summary>Balls for one draw.</summary>
    public const int Pull = 100;

    /// <summary>Price of a trade: points of the treasure ship and super balls.</summary>
    public const int Points = 200, BallSuper = 5;
}
