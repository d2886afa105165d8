namespace Fablemarch.Game.Net.Http;

/// <summary>Possible prize in the draw of the treasure ship, an event.</summary>
public sealed record TreasureShipDrawRewardInfo
{
    /// <summary>Position of the prize in the list of prizes, from 1.</summary>
    public int p { get; set; }

    /// <summary>Kind of the prize: "mod", "item", "spray", "gold" or "chip".</summary>
    public string k { get; set; } = "";

    public int i { get; set; }

    /// <summary>Number of pieces of the prize that are left.</summary>
    public int c { get; set; }

    /// <summary>Number of pieces of the prize when the list was renewed.</summary>
    public int m_c { get; set; }
}
