namespace Fablemarch.Rules;

public static class TreasureShipPrices
{
    /// <summary>Price in balls for one draw at the treasure ship.</summary>
    public const int Pull = 100;

    /// <summary>Price of a trade at the treasure ship, in its own points and in super balls.</summary>
    public const int Points = 200, BallSuper = 5;
}
