/*
 * Fetches the possible prizes of the draw; the list is empty by default.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class TreasureShipDrawList : BackgroundRequest
{
    public TreasureShipDrawRewardInfo[] list { get; set; } = [];

    public static void Request(Action<TreasureShipDrawList>? callback) => HttpAgent.NEW.Request(callback);
}
