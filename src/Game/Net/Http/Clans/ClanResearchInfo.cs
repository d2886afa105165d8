namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the mods and items that the clan has donated to a research so far.</summary>
public sealed class ClanResearchInfo : BackgroundRequest
{
    public int id { get; set; }

    // Counts of its three mods, then of its two items.
    public int m_c_1 { get; set; }

    public int m_c_2 { get; set; }

    public int m_c_3 { get; set; }

    public int i_c_1 { get; set; }

    public int i_c_2 { get; set; }

    public int[] Given => [m_c_1, m_c_2, m_c_3, i_c_1, i_c_2];

    /// <summary>
    /// Shows the reason, unless the clan is gone: <see cref="ClanInfo"/>, which the screen requests as well, says that
    /// once.
    /// </summary>
    public override void Failed()
    {
        if (E != ErrorCode.NoClan) base.Failed();
    }

    public static void Request(int research_id, Action<ClanResearchInfo>? callback) =>
        Ask(new { research_id }, callback);
}
