namespace Fablemarch.Server;

/// <summary>A player's progress on the treasure ship. Every player has prizes of their own.</summary>
sealed class TreasureShipProgress
{
    /// <summary>Number of holds that the player has seen, with the current one; 0 before the first visit. A hold is a set of prizes.</summary>
    public int Nets { get; set; }

    /// <summary>How often each prize of the current hold is left.</summary>
    public int[] Left { get; set; } = [];

    public DateTime NetEnds { get; set; }

    /// <summary>Number of trade offers that the player has seen, with the current one.</summary>
    public int Deals { get; set; }

    public DateTime DealEnds { get; set; }
    public bool Dealt { get; set; }
    public int Points { get; set; }

    public EventSchedule.TreasureShipHold Hold(GameContent content) => content.Events.ship.holds[(Nets - 1) % content.Events.ship.holds.Length];

    public int Mod(GameContent content) => content.Events.ship.holds[(Deals - 1) % content.Events.ship.holds.Length].trade_mod;

    /// <summary>Index of the ship's position on the map. It changes with every hold.</summary>
    public int Place(GameContent content) => Math.Max(0, Nets - 1) % content.Events.ship.stops.Length;

    /// <summary>
    /// Starts a new hold or trade offer if the current one has ended. It is only called when the player opens the ship, so that nobody draws from a
    /// hold that they haven't seen.
    /// </summary>
    public void Call(GameContent content, DateTime now)
    {
        if (NetEnds <= now || Left.Sum() == 0)
        {
            (Nets, NetEnds) = (Nets + 1, now.AddDays(content.Events.ship.hold_days));
            Left = [.. Hold(content).prizes.Select(prize => prize.m_c)];
        }
        if (DealEnds <= now) (Deals, DealEnds, Dealt) = (Deals + 1, now.AddDays(content.Events.ship.trade_days), false);
    }
}
