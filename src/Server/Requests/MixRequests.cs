/*
 * Turns four owned things plus gold into one random result. Each of the three requests checks its
 * ingredients, lets MixRules list the possible outcomes, draws one of them with equal chances
 * through Draw, then pays and counts the mix in the school record. Mods and items are stacks, so
 * the same ID may be given repeatedly, while heroes are single and must all differ.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Requests to mix four mods, items or heroes into a new one, which is drawn from the list that the game shows.
/// </summary>
static class MixRequests
{
    public static object ModMix(RequestContext context)
    {
        var account = context.Account;
        var content = context.Content;
        var four = ReadIds(context, "mod_id");
        // An ID without a known rank is tested as rank 0.
        if (!four.All(id => MixRules.Takes(MixRules.Kind.Mod, content.ModRanks.GetValueOrDefault(id))))
            throw new RequestRefusedException(ErrorCode.Unclear);
        // Takes one piece per entry, so an ID that is listed three times needs three pieces.
        foreach (int id in four) account.Mods.Take(id, ErrorCode.TooFewMods);
        int mod_id = Draw(context, MixRules.Mods(content.Mods)), c_gold = MixRules.Price(MixRules.Kind.Mod);
        account.Pay(c_gold);
        account.School.ModCombineCount++;
        // LeagueReward reports the same result of Give as mod_message. If it is true, the count is
        // 0, otherwise 1. The list groups the ingredients: 5, 5, 5, 8 becomes 5 with count 3 and 8
        // with count 1.
        int count = context.Give("mod", mod_id, new(RewardPlace.Combination, "mod")) ? 0 : 1;
        return context.WithTotals(
            new { c_gold, mod_id, count,
                list = four.CountBy(id => id).Select(one => new { m = one.Key, c = one.Value }) });
    }

    public static object ItemMix(RequestContext context)
    {
        var account = context.Account;
        var content = context.Content;
        var ids = ReadIds(context, "item_id");
        // Keeps one weapon per entry, duplicates included, because the outcomes for items depend
        // on the four ingredients. An item that isn't a weapon is refused.
        MixRules.Weapon[] four = [.. ids.Select(id =>
            content.Weapons.FirstOrDefault(one => one.Id == id)
            ?? throw new RequestRefusedException(ErrorCode.Unclear))];
        if (!four.All(one => MixRules.Takes(MixRules.Kind.Item, one.Rank)))
            throw new RequestRefusedException(ErrorCode.Unclear);
        foreach (int id in ids) account.Items.Take(id, ErrorCode.TooFewItems);
        int item_id = Draw(context, MixRules.Items(content.Weapons, four)), c_gold = MixRules.Price(MixRules.Kind.Item);
        account.Pay(c_gold);
        account.School.ItemCombineCount++;
        int count = context.Give("item", item_id, new(RewardPlace.Combination, "item")) ? 0 : 1;
        return context.WithTotals(
            new { c_gold, item_id, count,
                list = ids.CountBy(id => id).Select(one => new { i = one.Key, c = one.Value }) });
    }

    public static object HeroMix(RequestContext context)
    {
        var account = context.Account;
        var content = context.Content;
        var list = ReadIds(context, "hero_id");
        // Called only for its refusal of heroes whom the player doesn't own. It comes first so
        // that the lookup in content.Heroes below gets IDs of owned heroes.
        foreach (int id in list) account.GetHero(id);
        if (list.Distinct().Count() < list.Length || list.Any(id => content.Heroes[id].IsSpecial))
            throw new RequestRefusedException(ErrorCode.Unclear);
        if (list.Any(account.Work.exploration_hero.Contains)) throw new RequestRefusedException(ErrorCode.HeroAway);
        // Keeps heroes in these lineups from being mixed, since the removal below would leave the
        // lineup naming a hero who is gone.
        if (Enumerable.Range(0, LineupKind.EditableKinds).SelectMany(account.GetLineup)
            .Any(hero => list.Contains(hero.id)))
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
        var ordinary = content.Heroes.Where(hero => !hero.Value.IsSpecial).Select(hero => hero.Key);
        // Drawn while the four are still owned, because the outcomes depend on which heroes the
        // player has.
        int hero_id = Draw(context,
            MixRules.Heroes(ordinary, id => account.Heroes.Exists(hero => hero.id == id), list));
        int c_gold = MixRules.Price(MixRules.Kind.Hero);
        account.Pay(c_gold);
        account.School.HeroCombineCount++;
        // The result can be one of the four. If 3, 8, 12 and 20 give 8, only 3, 12 and 20 are
        // removed, and AddHero is called for a hero who is still there.
        foreach (int id in list)
            if (id != hero_id) account.RemoveHero(id);
        account.AddHero(hero_id, content);
        return context.WithTotals(new { c_gold, hero_id, list });
    }

    /// <summary>Reads the IDs of the four things to mix.</summary>
    static int[] ReadIds(RequestContext context, string field) => context.Ints(field, MixRules.ThingsPerMix);

    /// <summary>Draws the result.</summary>
    static int Draw(RequestContext context, List<int> outcomes) =>
        outcomes.Count > 0
            ? outcomes[context.Dice.Next(outcomes.Count)]
            : throw new RequestRefusedException(ErrorCode.Unclear);
}
