namespace Fablemarch.Game.Net.Http;

/// <summary>A prize of the treasure ship.</summary>
public sealed record TreasureShipDrawRewardInfo
{
    /// <summary>Place of the prize in the list, from 1.</summary>
    public int p { get; set; }

    /// <summary>"mod", "item", "spray", "gold" or "chip".</summary>
    public string k { get; set; } = "";

    public int i { get; set; }

    /// <summary>Number of pieces that are left.</summary>
    public int c { get; set; }

    /// <summary>Number of pieces at the start.</summary>
    public int m_c { get; set; }
}
