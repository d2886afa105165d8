/*
 * Sends heroes away for a price in gold and pays them out on their return. The state lies in three
 * parallel arrays of the account's Work, where one index is one place: hero, hours and end time. A
 * hero of 0 marks a free place. HeroExplorationStart fills a place, while HeroExplorationEnd and
 * Cancel empty it through Clear; the game numbers places from 1, the arrays from 0.
 */
using System.Globalization;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Requests for explorations: a hero who is in no lineup leaves for some hours and returns with a reward.
/// </summary>
static class ExplorationRequests
{
    const int MostOfOneRace = 3; // Number of heroes of the same race who can be on explorations at the same time.
    const int LowestLevel = 30; // Rank and tech level that a hero needs for an exploration.

    public static object HeroExplorationStart(RequestContext context)
    {
        var (account, work) = (context.Account, context.Account.Work);
        int id = context.Int("hero_id"), hours = context.Int("distance");
        // The place is looked up before the hours are judged because both branches need it: Cancel
        // must find the hero there, a new start must not (-1).
        int slot = Array.IndexOf(work.exploration_hero, id);
        if (hours == 0) return Cancel(context, slot);
        var hero = account.GetHero(id);
        if (!context.Content.Economy.exploration.hours.Contains(hours))
            throw new RequestRefusedException(ErrorCode.Unclear);
        if (slot >= 0) throw new RequestRefusedException(ErrorCode.HeroAway);
        // Free places contain 0, which is no hero to look up, so they are skipped. With three
        // heroes of a race away, a fourth is refused.
        int sameRace = work.exploration_hero.Count(other =>
            other != 0 && context.Content.Heroes[other].Race == context.Content.Heroes[id].Race);
        if (hero.r < LowestLevel || hero.t < LowestLevel || IsInLineup(account, id) || sameRace >= MostOfOneRace)
            throw new RequestRefusedException(ErrorCode.Missing);

        int c_gold = GetPrice(context, hours);
        account.Pay(c_gold);
        slot = Array.IndexOf(work.exploration_hero, 0);
        (work.exploration_hero[slot], work.exploration_hour[slot]) = (id, hours);
        // The end is kept as Unix seconds in text form, which HeroExplorationEnd parses again.
        work.exploration_time[slot] = new DateTimeOffset(context.Now.AddHours(hours)).ToUnixTimeSeconds()
            .ToString(CultureInfo.InvariantCulture);
        return Reply(context, slot, c_gold);
    }

    /// <summary>
    /// Price in gold. The lower one of the treasure hunt also holds for a request that was sent before the event's end
    /// and arrives late.
    /// </summary>
    static int GetPrice(RequestContext context, int hours)
    {
        var (account, prices) = (context.Account, context.Content.Economy.exploration);
        int priceInHunt = hours * prices.price_in_hunt;
        if (account.Events.Runs(EVENT_KIND.TRESURE_HUNT)) return priceInHunt;
        // The game's c_gold is only a hint and is never charged as sent. It must equal the hunt
        // price, the account's day must have just begun, and a hunt must have run the day before;
        // otherwise the normal price holds.
        bool isLate = context.HasField("c_gold") && context.Int("c_gold") == priceInHunt
            && account.Today.HasJustBegun(context.Now)
            && context.Content.Events.Running(DateOnly.FromDateTime(account.Begun), account.Today.Date.AddDays(-1))
                .Any(run => run.Kind == EVENT_KIND.TRESURE_HUNT);
        return isLate ? priceInHunt : hours * prices.price_per_hour;
    }

    /// <summary>
    /// Looks only at the first EditableKinds lineups, but at every line_up stored in each of them.
    /// </summary>
    static bool IsInLineup(Account account, int hero) =>
        account.Lineups.Take(LineupKind.EditableKinds).SelectMany(lineup => lineup.line_up)
            .Any(heroes => RequestContext.Numbers(heroes, PlayerLimits.LineupSize).Contains(hero));

    public static object HeroExplorationEnd(RequestContext context)
    {
        var (account, work) = (context.Account, context.Account.Work);
        int slot = context.Int("number") - 1;
        // An empty place is refused here, so its end time of "0" can't pass as a finished
        // exploration below.
        if (slot < 0 || slot >= Account.ExplorationPlaces || work.exploration_hero[slot] == 0)
            throw new RequestRefusedException(ErrorCode.NotThere);
        if (long.Parse(work.exploration_time[slot],
            CultureInfo.InvariantCulture) > new DateTimeOffset(context.Now).ToUnixTimeSeconds())
        {
            throw new RequestRefusedException(ErrorCode.Missing);
        }

        // Hero and hours are copied first, because Clear sets the place to 0 while the reward
        // source still needs them.
        var hero = work.exploration_hero[slot];
        var hours = work.exploration_hour[slot];
        var pay = context.Content.Economy.exploration;
        // One hour counts as short, two or more as long. The hours don't change the finds any
        // further, but the treasure points below grow with them: 4 hours give four times
        // treasure_point.
        var finds = ExplorationReward.Of(context.Content, isLong: hours > 1, context.Dice);
        var from = new RewardSource(RewardPlace.Exploration, $"{hero}", $"{hours}");
        account.Earn(chip: finds.Chip);
        account.Today.TreasurePoints += pay.treasure_point * hours;
        Count(account.School, context.Content.Heroes[hero].Race);
        WorldMissionCounters.Count(context, WorldMissionCounter.EXPLORATION_END);
        Clear(work, slot);
        var r_mod = finds.Ids("mod");
        var r_item = finds.Ids("item");
        var r_spray = finds.Ids("spray");
        return context.WithTotals(new
        {
            r_chip = finds.Chip > 0 ? new[] { finds.Chip } : [],
            r_mod, r_item, r_spray,
            mod_message = Give("mod", r_mod), item_message = Give("item", r_item),
            spray_message = Give("spray", r_spray),
        });

        // Hands out the things while the reply is being built, and returns one flag per ID in the
        // same order as the IDs.
        bool[] Give(string kind, int[] ids) => Array.ConvertAll(ids, id => context.Give(kind, id, from));
    }

    /// <summary>
    /// Ends an exploration early without a reward. The gold isn't returned, and the reply shows the
    /// place already emptied, with a cost of 0.
    /// </summary>
    static JsonObject Cancel(RequestContext context, int slot)
    {
        if (slot < 0) throw new RequestRefusedException(ErrorCode.NotThere);
        Clear(context.Account.Work, slot);
        return Reply(context, slot, 0);
    }

    static JsonObject Reply(RequestContext context, int slot, int c_gold) => context.WithTotals(new
    {
        number = slot + 1,
        exploration_hero = context.Account.Work.exploration_hero[slot],
        exploration_hour = context.Account.Work.exploration_hour[slot],
        exploration_time = context.Account.Work.exploration_time[slot],
        c_gold,
    });

    static void Clear(HeroWorkInfo work, int slot)
    {
        work.exploration_hero[slot] = 0;
        work.exploration_hour[slot] = 0;
        work.exploration_time[slot] = "0";
    }

    static void Count(SchoolInfo school, int race)
    {
        school.TotalExplorationCount++;
        if (race == 1) school.HistoryExplorationCount++;
        else if (race == 2) school.MythologyExplorationCount++;
        else school.LiteratureExplorationCount++;
    }
}
