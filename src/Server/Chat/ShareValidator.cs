using System.Globalization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Checks that players own what they show in the chat.</summary>
static class ShareValidator
{
    const int LongestDetail = 32; // Longest text about where a thing was found, in characters.

    /// <summary>Checks what a player wants to show.</summary>
    /// <returns>The data as others receive them, written anew; null if they are not true.</returns>
    public static string? Check(RequestContext context, ChatEntry.ChatEntryKind kind, string body)
    {
        var me = context.Account;
        switch (kind)
        {
            case ChatEntry.ChatEntryKind.Review:
                int[] ids = [.. body.Split(',').Select(ReadHero)];
                return ids.Length is 1 or 5 && !ids.Contains(0) ? string.Join(',', ids) : null;
            case ChatEntry.ChatEntryKind.RankUp
                or ChatEntry.ChatEntryKind.TechUp when MessageJson.Read<UpgradeData>(body) is { } raised:
                var grown = me.Heroes.Find(hero => hero.id == raised.hero_id);
                int? level = kind == ChatEntry.ChatEntryKind.RankUp ? grown?.r : grown?.t;
                return raised.value <= level ? MessageJson.Write(raised) : null;
            case ChatEntry.ChatEntryKind.Find
                when MessageJson.Read<LootingData>(body) is { data.Length: <= LongestDetail } find:
                bool isOwned = Owns(me, find.item_id, find.mod_id) || me.Skins.Contains(find.skin_id)
                    || me.Heroes.Exists(hero => hero.id == find.hero_id);
                return isOwned ? MessageJson.Write(find) : null;
            case ChatEntry.ChatEntryKind.Thing when MessageJson.Read<InfoData>(body) is { } thing:
                return Owns(me, thing.item_id, thing.mod_id) ? MessageJson.Write(thing) : null;
            default: return null;
        }

        int ReadHero(string id)
        {
            bool isNumber = int.TryParse(id, NumberStyles.None, CultureInfo.InvariantCulture, out int hero);
            return isNumber && context.Content.Heroes.ContainsKey(hero) ? hero : 0;
        }
    }

    /// <summary>Whether the player has an item or a mod, in stock or equipped on a hero.</summary>
    static bool Owns(Account me, int item, int mod) =>
        me.Items.ContainsKey(item) || me.Mods.ContainsKey(mod) || me.Heroes.Exists(hero => Wears(hero, item, mod));

    static bool Wears(HeroInfo hero, int item, int mod)
    {
        if (item != 0 && hero.i == item) return true;
        return mod != 0 && new int[] { hero.m0, hero.m1, hero.m2, hero.m3, hero.m4 }.Contains(mod);
    }
}
