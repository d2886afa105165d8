/*
 * Puts a weapon or a bookmark from the account's stock onto a hero. Both requests check the choice
 * first, then take it from the stock, and write it to the hero last. A hero keeps bookmarks in
 * five separate fields, which Mods gathers into an array and Put writes back.
 */
using Fablemarch.Rules;
using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Server;

/// <summary>What heroes carry: one weapon, and bookmarks.</summary>
[Answers("Game")]
static class Equipment
{
    const int HighestGrade = 9;

    public static object ItemEquip(Call call)
    {
        var hero = call.Account.Hero(call.Int("hero_id"));
        int item_id = call.Int("item_id");
        // The weapon must exist, and the list for its kind must contain this hero.
        if (!call.World.Items.TryGetValue(item_id, out var item) || !call.World.ItemKinds[item.Kind].Contains(hero.id)) throw new Refusal(ErrorCode.Unclear);
        call.Account.Items.Take(item_id, ErrorCode.TooFewWeapons);
        // Only the best are worth keeping.
        if (call.World.Items.GetValueOrDefault(hero.i) is { Rank: >= Legendary, Grade: HighestGrade })
            call.Give("item", hero.i, new(Origin.Place.ItemEquipOff));
        // Only now is the old weapon overwritten, because hero.i had to name it until it was given
        // back.
        hero.i = item_id;
        return new { item_id, item_count = call.Account.Items.GetValueOrDefault(item_id) };
    }

    public static object ModEquip(Call call)
    {
        var account = call.Account;
        var hero = account.Hero(call.Int("hero_id"));
        int mod_index = call.Int("mod_index"), mod_id = call.Int("mod_id");
        if (!call.World.ModRanks.TryGetValue(mod_id, out int rank)) throw new Refusal(ErrorCode.Unclear);
        // HasRoom judges the new rank beside the ranks of all five slots; a slot whose id has no
        // rank counts as 0.
        if (!Equipping.IsOpen(mod_index, hero.t)
            || !Equipping.HasRoom(rank, mod_index, hero.t, Array.ConvertAll(Mods(hero), id => call.World.ModRanks.GetValueOrDefault(id))))
            throw new Refusal(ErrorCode.Locked);
        if (Mods(hero)[mod_index] == mod_id) throw new Refusal(ErrorCode.Unclear); // It would be paid for and lost.

        // Pinning is free, but the last copy of a super bookmark stays on the shelf, for a price.
        int owned = account.Mods.GetValueOrDefault(mod_id);
        if (owned == 0) throw new Refusal(ErrorCode.TooFewBookmarks);
        // With 2 copies of a super bookmark, pinning is free and leaves 1. With 1 copy, it costs
        // gold and chips and still leaves 1.
        bool isLastSuper = rank == Super && owned == 1;
        var (c_gold, c_chip) = isLastSuper ? (Equipping.LastSuperGold, Equipping.LastSuperChip) : (0, 0);
        account.Pay(c_gold, c_chip);
        if (!isLastSuper) account.Mods.Take(mod_id, ErrorCode.TooFewBookmarks);
        Put(hero, mod_index, (short)mod_id);
        return call.WithTotals(new { mod_index, mod_id, mod_count = account.Mods.GetValueOrDefault(mod_id), c_gold, c_chip });
    }

    /// <summary>
    /// The array is new on each call, so writing into it does not change the hero; use Put for
    /// that.
    /// </summary>
    internal static short[] Mods(HeroInfo hero) => [hero.m0, hero.m1, hero.m2, hero.m3, hero.m4];

    internal static void Put(HeroInfo hero, int slot, short mod)
    {
        var mods = Mods(hero);
        mods[slot] = mod;
        (hero.m0, hero.m1, hero.m2, hero.m3, hero.m4) = (mods[0], mods[1], mods[2], mods[3], mods[4]);
    }
}
