using Fablemarch.Rules;
using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Server;

/// <summary>Requests to change heroes' equipment: one item and up to five mods.</summary>
static class EquipmentRequests
{
    public static object ItemEquip(RequestContext context)
    {
        var hero = context.Account.GetHero(context.Int("hero_id"));
        int item_id = context.Int("item_id");
        if (!context.Content.Items.TryGetValue(item_id, out var item)
            || !context.Content.ItemKinds[item.Kind].Contains(hero.id))
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
        // The hero has this item already. Equipping it again would only use up another copy.
        if (hero.i == item_id) throw new RequestRefusedException(ErrorCode.Unclear);
        context.Account.Items.Take(item_id, ErrorCode.TooFewItems);
        // Only a legendary or super item of the highest grade is returned to the player. Any other is lost.
        if (context.Content.Items.GetValueOrDefault(hero.i) is { Rank: >= Legendary,
            Grade: EquipmentRules.ReturnedGrade })
        {
            context.Give("item", hero.i, new(RewardPlace.ItemEquipOff));
        }
        hero.i = item_id;
        return new { item_id, item_count = context.Account.Items.GetValueOrDefault(item_id) };
    }

    public static object ModEquip(RequestContext context)
    {
        var account = context.Account;
        var hero = account.GetHero(context.Int("hero_id"));
        int mod_index = context.Int("mod_index"), mod_id = context.Int("mod_id");
        if (!context.Content.ModRanks.TryGetValue(mod_id, out int rank))
            throw new RequestRefusedException(ErrorCode.Unclear);
        if (!EquipmentRules.IsOpen(mod_index, hero.t)
            || !EquipmentRules.HasRoom(rank, mod_index, hero.t,
                Array.ConvertAll(GetMods(hero), id => context.Content.ModRanks.GetValueOrDefault(id))))
        {
            throw new RequestRefusedException(ErrorCode.Locked);
        }
        // The slot contains this mod already. The player would pay for a second copy, and the first one would be lost.
        if (GetMods(hero)[mod_index] == mod_id) throw new RequestRefusedException(ErrorCode.Unclear);

        // Equipping is free, except for the last copy of a super mod: it costs gold and chips, and the player keeps it.
        int owned = account.Mods.GetValueOrDefault(mod_id);
        if (owned == 0) throw new RequestRefusedException(ErrorCode.TooFewMods);
        bool isLastSuper = rank == Super && owned == 1;
        var (c_gold, c_chip) = isLastSuper ? (EquipmentRules.LastSuperGold, EquipmentRules.LastSuperChip) : (0, 0);
        account.Pay(c_gold, c_chip);
        if (!isLastSuper) account.Mods.Take(mod_id, ErrorCode.TooFewMods);
        SetMod(hero, mod_index, (short)mod_id);
        return context.WithTotals(
            new { mod_index, mod_id, mod_count = account.Mods.GetValueOrDefault(mod_id), c_gold, c_chip });
    }

    internal static short[] GetMods(HeroInfo hero) => [hero.m0, hero.m1, hero.m2, hero.m3, hero.m4];

    /// <summary>Puts a mod into a slot.</summary>
    internal static void SetMod(HeroInfo hero, int slot, short mod)
    {
        var mods = GetMods(hero);
        mods[slot] = mod;
        hero.m0 = mods[0];
        hero.m1 = mods[1];
        hero.m2 = mods[2];
        hero.m3 = mods[3];
        hero.m4 = mods[4];
    }
}
