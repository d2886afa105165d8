/*
 * Answers the game's requests about the studies of a company: what a basket holds, gifts from a
 * member's stock, and the start of a study. Each of them names its study by research_id and leaves
 * the counting to CompanyStudies. A gift also makes that study the one for which invented members
 * bring pieces, and a member of high enough grade can begin it once its basket is whole. At login
 * the player is told which studies work for his company.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Who brings what to the studies of a company, and who begins them.</summary>
[Answers("Game")]
static class StudyRequests
{
    public static object ClanResearchInfo(Call call)
    {
        int id = Wanted(call).Id;
        int[] given = Companies.Mine(call).Studies.Basket(id);
        return new { id, m_c_1 = given[0], m_c_2 = given[1], m_c_3 = given[2], i_c_1 = given[3], i_c_2 = given[4] };
    }

    /// <summary>Nothing is taken that the study no longer lacks.</summary>
    public static object ClanResearchDonation(Call call)
    {
        var (company, study) = (Companies.Mine(call), Wanted(call));
        if (!company.Studies.Collects(study)) throw new Refusal(company.Studies.Done.Contains(study.Id) ? ErrorCode.Taken : ErrorCode.Locked);
        var mods = Take("mod", call.Account.Mods, ErrorCode.TooFewBookmarks, 0, CompanyStudy.Bookmarks);
        // Weapons lie behind the three bookmarks in the basket, at places 3 and 4, so their search
        // starts there.
        var items = Take("item", call.Account.Items, ErrorCode.TooFewWeapons, CompanyStudy.Bookmarks, CompanyStudy.Weapons);
        (company.Studies.Wanted, company.Studies.Until) = (study.Id, call.Now);
        CompanyLine.Renew(call, company);
        return new { m_list = mods.Select(one => new { m = one.Id, c = one.Count }), i_list = items.Select(one => new { i = one.Id, c = one.Count }) };

        List<CompanyStudy.Need> Take(string kind, Stock shelf, ErrorCode missing, int first, int places)
        {
            var taken = new List<CompanyStudy.Need>();
            foreach (var (id, count) in Pairs(call, kind))
            {
                // Only the places of this kind are searched, so the number of a bookmark can't
                // match the place of a weapon.
                int place = Array.FindIndex(study.Needs, first, places, need => need.Id == id);
                if (place < 0 || count < 1) throw new Refusal(ErrorCode.Unclear);
                // Give caps the gift: if 3 are missing and 5 are offered, 3 go into the basket and
                // only 3 leave the stock.
                int pieces = company.Studies.Give(call, company, company.Find(call.Account.Id)!, study, place, count, call.Now);
                if (pieces == 0) continue;
                shelf.Take(id, missing, pieces);
                taken.Add(new(id, pieces));
            }
            return taken;
        }
    }

    public static object ClanResearchReward(Call call)
    {
        var (company, study) = (Companies.Mine(call), Wanted(call));
        if (company.Find(call.Account.Id)!.Grade < Grade.Mate) throw new Refusal(ErrorCode.NotYourOffice);
        company.Studies.Begin(call, company, study, call.Now);
        return new { p_b_l = company.Studies.Lasting(call.World), a_b_l = company.Studies.Active };
    }

    [AddsTo("Login")]
    static object Effects(Call call) => new { clan_buff_info = Companies.Of(call, call.Account.Id)?.Studies is { } studies
        ? new ClanBuffInfo { p_b_l = [.. studies.Lasting(call.World)], a_b_l = studies.Active }
        : new() };

    static CompanyStudy Wanted(Call call) =>
        call.World.CompanyStudies.TryGetValue(call.Int("research_id"), out var study) ? study : throw new Refusal(ErrorCode.Unclear);

    /// <summary>Numbers and how many of each, both with commas between them.</summary>
    static IEnumerable<(int Id, int Count)> Pairs(Call call, string kind)
    {
        // Both empty means that nothing of this kind is given; otherwise "7,9" with "2,1" becomes
        // two of 7 and one of 9.
        string ids = call.Text($"{kind}_id"), counts = call.Text($"{kind}_count");
        if (ids == "" && counts == "") return [];
        int places = ids.Split(',').Length;
        return Call.Numbers(ids, places).Zip(Call.Numbers(counts, places));
    }
}
