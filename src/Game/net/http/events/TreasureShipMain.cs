namespace Fablemarch.Game.Net.Http;

public sealed class TreasureShipMain : HttpHandler
{
    /// <summary>Position of the ship on the map.</summary>
    public int pos { get; set; }

    /// <summary>Seconds until the list of prizes is renewed.</summary>
    public long draw_time { get; set; }

    /// <summary>Id of the mod that can be traded.</summary>
    public int trade_id { get; set; }

    /// <summary>Seconds until another mod is offered.</summary>
    public long trade_time { get; set; }

    /// <summary>The player's points for trades.</summary>
    public int trade_point { get; set; }

    /// <summary>Whether the player has accepted the current offer.</summary>
    public bool is_trade { get; set; }

    public override bool MayGetLost => true;

    public static void Request(Action<TreasureShipMain>? callback) => HttpAgent.NEW.Request(callback);

    public override void Succeed() => UserRecord.Instance.UpdateJoeTreasureShipPos(pos);
}
