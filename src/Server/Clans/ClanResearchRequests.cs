/*
 * Handles the requests to show what was donated to a clan research, to donate mods and items, and
 * to start the research once it is paid for. The rules and counts live in the clan's
 * ClanResearchProgress; the code here checks the request, moves items out of the player's stock
 * and shapes the reply. Places 0 to 2 of a research's needs are mods and 3 to 4 are items, and
 * baskets use the same order.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Lets members donate to the clan's research and start it.</summary>
static class ClanResearchRequests
{
    public static object ClanResearchInfo(RequestContext context)
    {
        int id = GetRequested(context).Id;
        // Research without donations yields five zeros, so the fixed indices below are valid.
        int[] given = Clans.OwnClan(context).Research.GetDonations(id);
        return new { id, m_c_1 = given[0], m_c_2 = given[1], m_c_3 = given[2], i_c_1 = given[3], i_c_2 = given[4] };
    }

    /// <summary>Donates mods and items to a research. Those that it doesn't need stay with the player.</summary>
    public static object ClanResearchDonation(RequestContext context)
    {
        var clan = Clans.OwnClan(context);
        var research = GetRequested(context);
        if (!clan.Research.Collects(research))
            throw new RequestRefusedException(
                clan.Research.Done.Contains(research.Id) ? ErrorCode.Taken : ErrorCode.Locked);
        var mods = Take("mod", context.Account.Mods, ErrorCode.TooFewMods, firstPlace: 0, ClanResearch.ModPlaces);
        var items = Take("item", context.Account.Items, ErrorCode.TooFewItems, firstPlace: ClanResearch.ModPlaces,
            ClanResearch.ItemPlaces);
        // From now on, bots donate to this research, too.
        clan.Research.Wanted = research.Id;
        // Bots donate for the time since Until, which stands still while no research collects.
        // Without this line they would donate at once for all that idle time.
        clan.Research.Until = context.Now;
        ClanChannel.NotifyChanged(context, clan);
        return new { m_list = mods.Select(one => new { m = one.Id, c = one.Count }),
            i_list = items.Select(one => new { i = one.Id, c = one.Count }) };

        List<ClanResearch.Ingredient> Take(string kind, ItemCounts stock, ErrorCode missing, int firstPlace,
            int places)
        {
            var taken = new List<ClanResearch.Ingredient>();
            foreach (var (id, count) in Pairs(context, kind))
            {
                // The search covers only the places of this kind, so a mod and an item with equal
                // IDs aren't confused. The result still counts from the start of Needs, as Give
                // expects.
                int place = Array.FindIndex(research.Needs, firstPlace, places, ingredient => ingredient.Id == id);
                if (place < 0 || count < 1) throw new RequestRefusedException(ErrorCode.Unclear);
                // Give caps the count at what is missing: if 5 are offered and 3 are missing,
                // pieces is 3, and only 3 leave the stock.
                int pieces = clan.Research.Give(context, clan, clan.Find(context.Account.Id)!, research, place, count,
                    context.Now);
                if (pieces == 0) continue;
                stock.Take(id, missing, pieces);
                taken.Add(new(id, pieces));
            }
            return taken;
        }
    }

    public static object ClanResearchReward(RequestContext context)
    {
        var (clan, research) = (Clans.OwnClan(context), GetRequested(context));
        if (clan.Find(context.Account.Id)!.Grade < Grade.Mate)
            throw new RequestRefusedException(ErrorCode.NotYourOffice);
        // Begin checks that the research is open, paid for and allowed to start now, and throws
        // otherwise.
        clan.Research.Begin(context, clan, research, context.Now);
        return new { p_b_l = clan.Research.GetPermanent(context.Content), a_b_l = clan.Research.Active };
    }

    /// <summary>
    /// A player without a clan gets an empty ClanBuffInfo rather than a refusal, hence FindByMember
    /// instead of OwnClan.
    /// </summary>
    internal static object Effects(RequestContext context) =>
        new { clan_buff_info = Clans.FindByMember(context, context.Account.Id)?.Research is { } researches
            ? new ClanBuffInfo { p_b_l = [.. researches.GetPermanent(context.Content)], a_b_l = researches.Active }
            : new() };

    static ClanResearch GetRequested(RequestContext context) =>
        context.Content.ClanResearches.TryGetValue(context.Int("research_id"), out var research)
            ? research
            : throw new RequestRefusedException(ErrorCode.Unclear);

    /// <summary>Reads IDs and counts from two fields of the request. Both are lists separated by commas.</summary>
    static IEnumerable<(int Id, int Count)> Pairs(RequestContext context, string kind)
    {
        string ids = context.Text($"{kind}_id"), counts = context.Text($"{kind}_count");
        // Splitting an empty text still gives one part, so a request without this kind has to end
        // here.
        if (ids == "" && counts == "") return [];
        int places = ids.Split(',').Length;
        // IDs "7,9" with counts "2,1" give (7, 2) and (9, 1). The number of IDs sets the length
        // for both lists.
        return RequestContext.Numbers(ids, places).Zip(RequestContext.Numbers(counts, places));
    }
}
