namespace Fablemarch.Rules;

public static class TreasureShipPrices
{
    /// <summary>Price in balls for one draw at the treasure ship.</summary>
    public const int BallsPerDraw = 100;

    /// <summary>
    /// Points and BallSuper: price of a trade at the treasure ship. It costs both the ship's own points and super
    /// balls.
    /// </summary>
    public const int Points = 200, BallSuper = 5;
}
