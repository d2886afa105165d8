namespace Fablemarch.Server;

/// <summary>The treasure ship as one player finds it: everybody has a net of his own.</summary>
sealed class TreasureShipProgress
{
    /// <summary>How many nets there were.</summary>
    public int Nets { get; set; }

    /// <summary>What is left of each prize.</summary>
    public int[] Left { get; set; } = [];

    public DateTime NetEnds { get; set; }

    /// <summary>How many deals there were.</summary>
    public int Deals { get; set; }

    public DateTime DealEnds { get; set; }
    public bool Dealt { get; set; }
    public int Points { get; set; }

    public EventSchedule.TreasureShipHold Hold(GameContent content) => content.Events.ship.holds[(Nets - 1) % content.Events.ship.holds.Length];

    public int Mod(GameContent content) => content.Events.ship.holds[(Deals - 1) % content.Events.ship.holds.Length].trade_mod;

    /// <summary>Where it lies: with each new net somewhere else.</summary>
    public int Place(GameContent content) => Math.Max(0, Nets - 1) % content.Events.ship.stops.Length;

    /// <summary>Only who asks for the ship gets a new net: nobody pulls from another than he sees.</summary>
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
