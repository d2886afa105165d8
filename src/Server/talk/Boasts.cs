/*
 * Tests a player's claim against his account before others are told of it. Check reads the body by
 * its kind, compares the ids in it with what the account holds, and returns the text to pass on;
 * null makes Talk.SystemChat refuse the call.
 */
using System.Globalization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Whoever shows a thing or boasts of it must own it.</summary>
static class Boasts
{
    const int LongestDetail = 32;

    /// <returns>What others are told, written anew, or none if it is not true.</returns>
    public static string? Check(Call call, Saying.Of kind, string body)
    {
        var me = call.Account;
        switch (kind)
        {
            // Here the heroes need only exist, not be owned. An entry that is no known id becomes
            // 0 and spoils the whole list, as do two, three or four entries: "7,x" gives null.
            case Saying.Of.Review:
                int[] ids = [.. body.Split(',')
                    .Select(id =>
                        int.TryParse(id, NumberStyles.None, CultureInfo.InvariantCulture, out int hero) && call.World.Heroes.ContainsKey(hero) ? hero : 0)];
                return ids.Length is 1 or 5 && !ids.Contains(0) ? string.Join(',', ids) : null;
            case Saying.Of.RankUp or Saying.Of.TechUp when Wire.Read<UpgradeData>(body) is { } raised:
                return me.Heroes.Exists(hero => hero.id == raised.hero_id && raised.value <= (kind == Saying.Of.RankUp ? hero.r : hero.t))
                    ? Wire.Write(raised)
                    : null;
            // One owned thing among the four ids is enough. A detail above 32 characters, or none
            // at all (null), fails the pattern and ends in the default.
            case Saying.Of.Find when Wire.Read<LootingData>(body) is { data.Length: <= LongestDetail } find:
                return Owns(me, find.item_id, find.mod_id) || me.Skins.Contains(find.skin_id) || me.Heroes.Exists(hero => hero.id == find.hero_id)
                    ? Wire.Write(find)
                    : null;
            case Saying.Of.Thing when Wire.Read<InfoData>(body) is { } thing:
                return Owns(me, thing.item_id, thing.mod_id) ? Wire.Write(thing) : null;
            default: return null;
        }
    }

    /// <summary>On the shelf or in somebody's hands.</summary>
    static bool Owns(Account me, int item, int mod) =>
        me.Items.ContainsKey(item)
            || me.Mods.ContainsKey(mod)
            || me.Heroes.Exists(hero => item != 0 && hero.i == item || mod != 0 && new int[] { hero.m0, hero.m1, hero.m2, hero.m3, hero.m4 }.Contains(mod));
}
