namespace Fablemarch.Game.Net.Http;

public sealed class TreasureShipDrawList : BackgroundRequest
{
    public TreasureShipDrawRewardInfo[] list { get; set; } = [];

    public override bool MayGetLost => true;

    public static void Request(Action<TreasureShipDrawList>? callback) => HttpAgent.NEW.Request(callback);
}
