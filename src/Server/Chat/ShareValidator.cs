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
                return raised.value > 0 && raised.value <= level ? MessageJson.Write(raised) : null;
            case ChatEntry.ChatEntryKind.Find
                when MessageJson.Read<LootingData>(body) is { data.Length: <= LongestDetail } find:
                bool isOwned = OwnsAll(me, find.item_id, find.mod_id, find.skin_id, find.hero_id);
                return isOwned ? MessageJson.Write(find) : null;
            case ChatEntry.ChatEntryKind.Thing when MessageJson.Read<InfoData>(body) is { } thing:
                return OwnsAll(me, thing.item_id, thing.mod_id) ? MessageJson.Write(thing) : null;
            default: return null;
        }

        int ReadHero(string id)
        {
            bool isNumber = int.TryParse(id, NumberStyles.None, CultureInfo.InvariantCulture, out int hero);
            return isNumber && context.Content.Heroes.ContainsKey(hero) ? hero : 0;
        }
    }

    /// <summary>
    /// Whether at least one thing is named, and the player has all that are, in stock or equipped on a hero. Other
    /// games show only one of them.
    /// </summary>
    static bool OwnsAll(Account me, int item, int mod, int skin = 0, int hero = 0)
    {
        if ((item, mod, skin, hero) == default) return false;
        bool hasItem = item == 0 || me.Items.ContainsKey(item) || me.Heroes.Exists(one => one.i == item);
        bool hasMod = mod == 0 || me.Mods.ContainsKey(mod) || me.Heroes.Exists(one => Wears(one, mod));
        bool hasSkin = skin == 0 || me.Skins.Contains(skin);
        return hasItem && hasMod && hasSkin && (hero == 0 || me.Heroes.Exists(one => one.id == hero));
    }

    static bool Wears(HeroInfo hero, int mod) =>
        new int[] { hero.m0, hero.m1, hero.m2, hero.m3, hero.m4 }.Contains(mod);
}
