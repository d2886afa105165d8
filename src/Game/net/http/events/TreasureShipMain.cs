namespace Fablemarch.Game.Net.Http;

public sealed class TreasureShipMain : HttpHandler
{
    /// <summary>Where the ship lies on the map.</summary>
    public int pos { get; set; }

    /// <summary>Seconds until there is another net.</summary>
    public long draw_time { get; set; }

    /// <summary>The bookmark on offer, and for how many seconds.</summary>
    public int trade_id { get; set; }

    public long trade_time { get; set; }

    /// <summary>The captain's points that the player has.</summary>
    public int trade_point { get; set; }

    /// <summary>This offer was taken.</summary>
    public bool is_trade { get; set; }

    public override bool MayGetLost => true;

    public static void Request(Action<TreasureShipMain>? callback) => HttpAgent.NEW.Request(callback);

    public override void Succeed() => UserRecord.Instance.UpdateJoeTreasureShipPos(pos);
}
