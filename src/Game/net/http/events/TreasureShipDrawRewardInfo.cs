namespace Fablemarch.Game.Net.Http;

/// <summary>A prize in the net.</summary>
public sealed record TreasureShipDrawRewardInfo
{
    /// <summary>Its place in the list, from 1.</summary>
    public int p { get; set; }

    /// <summary>mod, item, spray, gold or chip.</summary>
    public string k { get; set; } = "";

    public int i { get; set; }

    /// <summary>How many are left, of how many.</summary>
    public int c { get; set; }

    public int m_c { get; set; }
}
