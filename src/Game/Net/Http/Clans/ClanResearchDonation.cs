namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request that donates mods and items to a clan research. The reply contains the numbers that the server has accepted.
/// </summary>
public sealed class ClanResearchDonation : HttpHandler
{
    public ModList[] m_list { get; set; } = [];

    public ItemInfo[] i_list { get; set; } = [];

    /// <summary>Sends the donation: lists of ids, each with a list of counts in the same order.</summary>
    public static void Request(int research_id, IReadOnlyList<int> mods, IReadOnlyList<int> modCounts,
        IReadOnlyList<int> items, IReadOnlyList<int> itemCounts, Action<ClanResearchDonation>? callback) =>
        Ask(
            new { research_id, mod_id = Joined(mods), mod_count = Joined(modCounts), item_id = Joined(items),
                item_count = Joined(itemCounts) }, callback);

    public override void Succeed()
    {
        foreach (var list in m_list) UserData.Instance.DecMod(list.m, list.c);
        foreach (var item in i_list) UserData.Instance.DecItem(item.i, item.c);
    }

    /// <inheritdoc cref="ClanResearchInfo.Failed"/>
    public override void Failed()
    {
        if (E != ErrorCode.NoClan) base.Failed();
    }

    static string Joined(IReadOnlyList<int> numbers) => string.Join(',', numbers);

    public sealed class ModList
    {
        public int m { get; set; }
        public int c { get; set; }
    }
}
