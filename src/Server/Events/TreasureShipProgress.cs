namespace Fablemarch.Server;

/// <summary>A player's progress on the treasure ship. The prizes are drawn separately for each player.</summary>
sealed class TreasureShipProgress
{
    /// <summary>
    /// Number of holds (sets of prizes) that the player has seen, including the current one; 0 before the first visit.
    /// </summary>
    public int Nets { get; set; }

    /// <summary>Remaining number of each prize in the current hold.</summary>
    public int[] Left { get; set; } = [];

    /// <summary>When the current hold is replaced by the next one.</summary>
    public DateTime NetEnds { get; set; }

    /// <summary>Number of trade offers that the player has seen, including the current one.</summary>
    public int Deals { get; set; }

    /// <summary>When the current trade offer is replaced by the next one.</summary>
    public DateTime DealEnds { get; set; }

    /// <summary>Whether the player has used the current trade offer.</summary>
    public bool Dealt { get; set; }

    /// <summary>Points for trade offers. Each drawn prize brings one.</summary>
    public int Points { get; set; }

    public EventSchedule.TreasureShipHold Hold(GameContent content) =>
        content.Events.ship.holds[(Nets - 1) % content.Events.ship.holds.Length];

    /// <summary>ID of the mod in the current trade offer.</summary>
    public int Mod(GameContent content) =>
        content.Events.ship.holds[(Deals - 1) % content.Events.ship.holds.Length].trade_mod;

    /// <summary>Index of the ship's current position on the map. It changes with every hold.</summary>
    public int Place(GameContent content) => Math.Max(0, Nets - 1) % content.Events.ship.stops.Length;

    /// <summary>
    /// Starts a new hold or trade offer if the current one has expired. Call this only when the player opens the ship,
    /// so that no hold passes unseen.
    /// </summary>
    public void Update(GameContent content, DateTime now)
    {
        if (NetEnds <= now || Left.Sum() == 0)
        {
            (Nets, NetEnds) = (Nets + 1, now.AddDays(content.Events.ship.hold_days));
            Left = [.. Hold(content).prizes.Select(prize => prize.m_c)];
        }
        if (DealEnds <= now)
        {
            Deals++;
            DealEnds = now.AddDays(content.Events.ship.trade_days);
            Dealt = false;
        }
    }
}
