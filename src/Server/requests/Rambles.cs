/*
 * Sends heroes out for some hours and pays what they find. A ramble lives in one slot of three
 * parallel arrays in account.Work: hero, hours and end time; hero 0 marks a free slot.
 * HeroExplorationStart fills a slot, or empties it through Stop when the distance is 0, and
 * HeroExplorationEnd pays once the time is over and clears it. Always change the three together,
 * as Clear does.
 */
using System.Globalization;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Heroes who stand in no lineup go out for an hour or eight, and come back with what they have found.</summary>
[Answers("Game")]
static class Rambles
{
    const int MostOfOneRace = 3, LowestLevel = 30;

    /// <summary>What stands behind them no screen can change, so it holds nobody back.</summary>
    const int KindsWithScreen = 6;

    public static object HeroExplorationStart(Call call)
    {
        var (account, work) = (call.Account, call.Account.Work);
        int id = call.Int("hero_id"), hours = call.Int("distance");
        int slot = Array.IndexOf(work.exploration_hero, id);
        // Calling a hero back skips the checks for setting out. One who isn't out has slot -1,
        // which Stop refuses.
        if (hours == 0) return Stop(call, slot);
        var hero = account.Hero(id);
        if (!call.World.Economy.exploration.hours.Contains(hours)) throw new Refusal(ErrorCode.Unclear);
        if (slot >= 0) throw new Refusal(ErrorCode.HeroAway);
        // Free slots are skipped, since 0 is no hero to look up. The hero himself isn't counted:
        // with two of his race out he may go as the third, with three he may not.
        int alike = work.exploration_hero.Count(other => other != 0 && call.World.Heroes[other].Race == call.World.Heroes[id].Race);
        // Looks through all slots of these lineups, not just the one in use.
        bool stays = account.Lineups.Take(KindsWithScreen).Any(lineup => lineup.line_up.Any(members => Call.Numbers(members, 5).Contains(id)));
        if (hero.r < LowestLevel || hero.t < LowestLevel || stays || alike >= MostOfOneRace) throw new Refusal(ErrorCode.Missing);

        int c_gold = (account.Fair.Runs(EVENT_KIND.TRESURE_HUNT) ? call.World.Economy.exploration.price_in_hunt : call.World.Economy.exploration.price_per_hour)
            * hours;
        account.Pay(c_gold);
        slot = Array.IndexOf(work.exploration_hero, 0);
        (work.exploration_hero[slot], work.exploration_hour[slot]) = (id, hours);
        // The end is kept as Unix seconds in text; HeroExplorationEnd parses it back.
        work.exploration_time[slot] = new DateTimeOffset(call.Now.AddHours(hours)).ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture);
        return Reply(call, slot, c_gold);
    }

    public static object HeroExplorationEnd(Call call)
    {
        var (account, work) = (call.Account, call.Account.Work);
        int slot = call.Int("number") - 1;
        if (slot < 0 || slot >= Account.Rambles || work.exploration_hero[slot] == 0) throw new Refusal(ErrorCode.NotThere);
        // The very second of the end is enough: an end of 1000 is refused at 999 and accepted at
        // 1000.
        if (long.Parse(work.exploration_time[slot], CultureInfo.InvariantCulture) > new DateTimeOffset(call.Now).ToUnixTimeSeconds())
            throw new Refusal(ErrorCode.Missing);

        var (hero, hours, pay) = (work.exploration_hero[slot], work.exploration_hour[slot], call.World.Economy.exploration);
        // Finds only distinguish one hour from more, while the treasure points below grow with
        // each hour: eight hours bring eight times treasure_point.
        var finds = RambleFinds.Of(call.World, isLong: hours > 1, call.Dice);
        var from = new Origin(Origin.Place.Exploration, $"{hero}", $"{hours}");
        account.Chip += finds.Chip;
        account.Today.TreasurePoints += pay.treasure_point * hours;
        Count(account.School, call.World.Heroes[hero].Race);
        Weekly.Count(call, Favour.EXPLORATION_END);
        // Frees the slot, so that the same ramble can't be paid out a second time.
        Clear(work, slot);
        var (r_mod, r_item, r_spray) = (finds.Ids("mod"), finds.Ids("item"), finds.Ids("spray"));
        return call.WithTotals(new
        {
            r_chip = finds.Chip > 0 ? new[] { finds.Chip } : [],
            r_mod, r_item, r_spray,
            mod_message = Give("mod", r_mod), item_message = Give("item", r_item), spray_message = Give("spray", r_spray),
        });

        // Gives each find and keeps one result per id, in the same order. These calls run while
        // the reply object is built, so the gifts are booked before WithTotals is called.
        bool[] Give(string kind, int[] ids) => Array.ConvertAll(ids, id => call.Give(kind, id, from));
    }

    static JsonObject Stop(Call call, int slot)
    {
        if (slot < 0) throw new Refusal(ErrorCode.NotThere);
        // Ends the ramble without finds and without giving gold back. The reply is read after
        // clearing and so shows 0, 0 and "0".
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
        school.TotalExplorationCount++;
        // Any race other than 1 and 2 counts as literature, so a new race would land there unless
        // it gets its own branch.
        if (race == 1) school.HistoryExplorationCount++;
        else if (race == 2) school.MythologyExplorationCount++;
        else school.LiteratureExplorationCount++;
    }
}
