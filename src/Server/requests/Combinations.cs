/*
 * Merges four bookmarks, weapons or heroes into one for gold. Each request checks the four, lets
 * Combining list the possible outcomes, draws one with the call's dice, takes the price and counts
 * the merge in the account's School. Bookmarks and weapons are taken from stock before the draw,
 * while heroes leave after it.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Four things become one, drawn from the list that the game has shown.</summary>
[Answers("Game")]
static class Combinations
{
    /// <summary>The lineups of the last two kinds of battle are set up by nobody, so they hold nobody back.</summary>
    const int KindsToSetUp = 6;

    public static object ModMix(Call call)
    {
        var (account, world, four) = (call.Account, call.World, Four(call, "mod_id"));
        // An id without a known rank is judged as rank 0.
        if (!four.All(id => Combining.Takes(Combining.Kind.Mod, world.ModRanks.GetValueOrDefault(id)))) throw new Refusal(ErrorCode.Unclear);
        // One is taken for each place, so an id named three times is taken three times. The reply
        // sums them up: 7,7,7,9 becomes 7 with 3 and 9 with 1.
        foreach (int id in four) account.Mods.Take(id, ErrorCode.TooFewBookmarks);
        int mod_id = Draw(call, Combining.Mods(world.Bookmarks)), c_gold = Combining.Price(Combining.Kind.Mod);
        account.Pay(c_gold);
        account.School.ModCombineCount++;
        int count = call.Give("mod", mod_id, new(Origin.Place.Combination)) ? 0 : 1;
        return call.WithTotals(new { c_gold, mod_id, count, list = four.CountBy(id => id).Select(one => new { m = one.Key, c = one.Value }) });
    }

    public static object ItemMix(Call call)
    {
        var (account, world, ids) = (call.Account, call.World, Four(call, "item_id"));
        // The outcomes depend on the four weapons themselves, not just on the list of all, so each
        // id must first be found there.
        Combining.Weapon[] four = [.. ids.Select(id => world.Weapons.FirstOrDefault(one => one.Id == id) ?? throw new Refusal(ErrorCode.Unclear))];
        if (!four.All(one => Combining.Takes(Combining.Kind.Item, one.Rank))) throw new Refusal(ErrorCode.Unclear);
        foreach (int id in ids) account.Items.Take(id, ErrorCode.TooFewWeapons);
        int item_id = Draw(call, Combining.Items(world.Weapons, four)), c_gold = Combining.Price(Combining.Kind.Item);
        account.Pay(c_gold);
        account.School.ItemCombineCount++;
        int count = call.Give("item", item_id, new(Origin.Place.Combination)) ? 0 : 1;
        return call.WithTotals(new { c_gold, item_id, count, list = ids.CountBy(id => id).Select(one => new { i = one.Key, c = one.Value }) });
    }

    public static object HeroMix(Call call)
    {
        var (account, world, list) = (call.Account, call.World, Four(call, "hero_id"));
        foreach (int id in list) account.Hero(id);
        // Bookmarks and weapons may repeat, but a hero can fill only one place, and special ones
        // can neither be given nor drawn.
        if (list.Distinct().Count() < list.Length || list.Any(id => world.Heroes[id].IsSpecial)) throw new Refusal(ErrorCode.Unclear);
        if (list.Any(account.Work.exploration_hero.Contains)) throw new Refusal(ErrorCode.HeroAway);
        // A hero who stands in one of the lineups 0 to 5 cannot be given away, or the lineup would
        // name somebody who has left.
        if (Enumerable.Range(0, KindsToSetUp).SelectMany(account.Lineup).Any(hero => list.Contains(hero.id))) throw new Refusal(ErrorCode.Unclear);
        // The draw comes before anybody leaves, so the test for owned heroes still finds the four.
        int hero_id = Draw(call,
            Combining.Heroes(world.Heroes.Where(one => !one.Value.IsSpecial).Select(one => one.Key), id => account.Heroes.Exists(hero => hero.id == id), list));
        int c_gold = Combining.Price(Combining.Kind.Hero);
        account.Pay(c_gold);
        account.School.HeroCombineCount++;
        // The draw may bring back one of the four: if 3,5,8,9 give 5, then 3, 8 and 9 leave and 5
        // stays.
        foreach (int id in list)
            if (id != hero_id) account.Leave(id);
        account.Join(hero_id, world);
        return call.WithTotals(new { c_gold, hero_id, list });
    }

    static int[] Four(Call call, string field) => call.Ints(field, Combining.Places);

    /// <summary>
    /// Without any outcome there is nothing to draw, and the merge is refused.
    /// </summary>
    static int Draw(Call call, List<int> outcomes) => outcomes.Count > 0 ? outcomes[call.Dice.Next(outcomes.Count)] : throw new Refusal(ErrorCode.Unclear);
}
