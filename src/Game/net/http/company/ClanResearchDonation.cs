/*
 * Sends the gifts for a study as text, then lowers the counts in UserData by what the answer
 * lists, not by what was asked; a failure only warns and lowers nothing.
 */
namespace Fablemarch.Game.Net.Http;

/// <summary>Bookmarks and weapons for a study. Only what was taken leaves the shelf.</summary>
public sealed class ClanResearchDonation : HttpHandler
{
    public ModList[] m_list { get; set; } = [];

    public ItemInfo[] i_list { get; set; } = [];

    public static void Request(int research_id, (int Id, int Count)[] mods, (int Id, int Count)[] items, Action<ClanResearchDonation>? callback)
    {
        // Ids and counts go in separate strings and belong together by position: (7, 2) and (9, 1)
        // become "7,9" and "2,1", so both must keep the array's order.
        Ask(new { research_id, mod_id = Ids(mods), mod_count = Counts(mods), item_id = Ids(items), item_count = Counts(items) }, callback);

        static string Ids((int Id, int Count)[] things) => string.Join(',', things.Select(one => one.Id));
        static string Counts((int Id, int Count)[] things) => string.Join(',', things.Select(one => one.Count));
    }

    public override void Succeed()
    {
        foreach (var one in m_list) UserData.Instance.DecMod(one.m, one.c);
        foreach (var one in i_list) UserData.Instance.DecItem(one.i, one.c);
    }

    public override void Failed() => Warn();

    public sealed class ModList
    {
        public int m { get; set; }
        public int c { get; set; }
    }
}
