namespace Fablemarch.Game.Net.Http;

public sealed class TreasureShipMain : BackgroundRequest
{
    /// <summary>Index of the treasure ship's location on the map, from 0.</summary>
    public int pos { get; set; }

    /// <summary>Seconds until the list of prizes is renewed.</summary>
    public long draw_time { get; set; }

    /// <summary>Id of the mod that the ship offers for a trade.</summary>
    public int trade_id { get; set; }

    /// <summary>Seconds until the ship offers another mod for a trade.</summary>
    public long trade_time { get; set; }

    /// <summary>Points that the player can use for trades with the ship.</summary>
    public int trade_point { get; set; }

    /// <summary>Whether the player has already made the trade that is offered now.</summary>
    public bool is_trade { get; set; }

    public static void Request(Action<TreasureShipMain>? callback) => HttpAgent.NEW.Request(callback);

    public override void Succeed() => UserRecord.Instance.UpdateJoeTreasureShipPos(pos);
}
