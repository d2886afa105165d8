using System.Globalization;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Heroes who stand in no lineup go out for an hour or eight, and come back with what they have found.</summary>
[Answers("Game")]
static class Rambles
{
    const int MostOfOneRace = 3, LowestLevel = 30, Rare = 1;

    public static object HeroExplorationStart(Call call)
    {
        var (account, work) = (call.Account, call.Account.Work);
        int id = call.Int("hero_id"), hours = call.Int("distance");
        int slot = Array.IndexOf(work.exploration_hero, id);
        if (hours == 0) return Stop(call, slot);
        var hero = account.Hero(id);
        if (!call.World.Economy.exploration.hours.Contains(hours)) throw new Refusal(ErrorCode.Unclear);
        if (slot >= 0) throw new Refusal(ErrorCode.HeroAway);
        int alike = work.exploration_hero.Count(other => other != 0 && call.World.Heroes[other].Race == call.World.Heroes[id].Race);
        bool stays = account.Lineups.Any(lineup => lineup.line_up.Any(members => Call.Numbers(members, 5).Contains(id)));
        if (hero.r < LowestLevel || hero.t < LowestLevel || stays || alike >= MostOfOneRace) throw new Refusal(ErrorCode.Missing);

        int c_gold = (account.Fair.Runs(EVENT_KIND.TRESURE_HUNT) ? call.World.Economy.exploration.price_in_hunt : call.World.Economy.exploration.price_per_hour) * hours;
        account.Pay(c_gold);
        slot = Array.IndexOf(work.exploration_hero, 0);
        (work.exploration_hero[slot], work.exploration_hour[slot]) = (id, hours);
        work.exploration_time[slot] = new DateTimeOffset(call.Now.AddHours(hours)).ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture);
        return Reply(call, slot, c_gold);
    }

    public static object HeroExplorationEnd(Call call)
    {
        var (account, work) = (call.Account, call.Account.Work);
        int slot = call.Int("number") - 1;
        if (slot < 0 || slot >= Account.Rambles || work.exploration_hero[slot] == 0) throw new Refusal(ErrorCode.NotThere);
        if (long.Parse(work.exploration_time[slot], CultureInfo.InvariantCulture) > new DateTimeOffset(call.Now).ToUnixTimeSeconds()) throw new Refusal(ErrorCode.Missing);

        var pay = call.World.Economy.exploration.reward_per_hour;
        int hours = work.exploration_hour[slot];
        var from = new Origin(Origin.Place.Exploration, $"{work.exploration_hero[slot]}", $"{hours}");
        int[] r_chip = [.. Enumerable.Range(0, hours).Select(_ => Random.Shared.Next(pay.chip[0], pay.chip[1] + 1))];
        var (r_mod, mod_message) = Find("mod", call.World.ModRanks, pay.mod);
        var (r_item, item_message) = Find("item", call.World.Items.ToDictionary(one => one.Key, one => one.Value.Rank), pay.item);
        var (r_spray, spray_message) = Find("spray", call.World.SprayRanks, pay.spray);
        account.Chip += r_chip.Sum();
        account.Today.TreasurePoints += pay.treasure_point * hours;
        Count(account.School, call.World.Heroes[work.exploration_hero[slot]].Race);
        Clear(work, slot);
        return call.WithTotals(new { r_chip, r_mod, r_item, r_spray, mod_message, item_message, spray_message });

        // Plain and rare things alike, one try an hour.
        (int[] Found, bool[] Mailed) Find(string kind, IReadOnlyDictionary<int, int> ranks, double chance)
        {
            int[] all = [.. ranks.Where(one => one.Value <= Rare).Select(one => one.Key)];
            int[] found = [.. Enumerable.Range(0, hours).Where(_ => Random.Shared.NextDouble() < chance).Select(_ => Random.Shared.GetItems(all, 1)[0])];
            return (found, [.. found.Select(id => call.Give(kind, id, from))]);
        }
    }

    static JsonObject Stop(Call call, int slot)
    {
        if (slot < 0) throw new Refusal(ErrorCode.NotThere);
        Clear(call.Account.Work, slot);
        return Reply(call, slot, 0);
    }

    static JsonObject Reply(Call call, int slot, int c_gold) => call.WithTotals(new
    {
        number = slot + 1,
        exploration_hero = call.Account.Work.exploration_hero[slot],
        exploration_hour = call.Account.Work.exploration_hour[slot],
        exploration_time = call.Account.Work.exploration_time[slot],
        c_gold,
    });

    static void Clear(HeroWorkInfo work, int slot) => (work.exploration_hero[slot], work.exploration_hour[slot], work.exploration_time[slot]) = (0, 0, "0");

    static void Count(SchoolInfo school, int race)
    {
        school.e++;
        if (race == 1) school.e_h++;
        else if (race == 2) school.e_m++;
        else school.e_f++;
    }
}
