/*
 * Chooses a text by the kind of news and fills it with names looked up in the script tables.
 * Depending on the kind, the data is a single ID, a list separated by commas, JSON or plain text,
 * and each kind has its own way of reading it. Whatever can't be read or found ends as null, which
 * Write passes on to its caller. Write doesn't call Decode, so it needs data that is already
 * readable. Nothing is stored between calls.
 */
using System.Globalization;
using System.Text;
using static Fablemarch.Lobby.ChattingPopupManager;

namespace Fablemarch.Lobby;

/// <summary>
/// Turns news, which are automatic chat messages about other players, into text. News about unknown heroes or things
/// has no text.
/// </summary>
static class ChatNewsText
{
    /// <summary>Decodes Base64. Returns null for invalid data.</summary>
    public static string? Decode(string data)
    {
        // Four characters of Base64 hold at most three bytes, so a buffer as long as the text is
        // big enough, and a failure can only mean invalid data.
        byte[] bytes = new byte[data.Length];
        return Convert.TryFromBase64String(data, bytes, out int length)
            ? Encoding.UTF8.GetString(bytes, 0, length)
            : null;
    }

    /// <summary>Reads JSON from a chat message, even if it was escaped twice.</summary>
    public static T? Read<T>(string data)
        where T : class => MessageJson.Read<T>(data) ?? MessageJson.Read<T>(data.Replace("\\", ""));

    /// <summary>Returns the text of news, or null if they mention something unknown.</summary>
    public static string? Write(Kind kind, string data)
    {
        switch (kind)
        {
            case Kind.Review: return WriteReview(data);
            case Kind.WeekReward:
                // An unreadable ID becomes 0 and is looked up like any other, so both cases end in
                // the null check below.
                string? ranking = WeeklyRewardScript.GET(Id(data))?.name;
                return ranking == null ? null : Lang.Format("CHATTING_WEEK_REWARD", ranking);
            case Kind.RankUp: return FormatUpgrade("CHATTING_HERO_RANK_UP", data);
            case Kind.TechUp: return FormatUpgrade("CHATTING_HERO_TECH_UP", data);
            case Kind.Looting: return Read<LootingData>(data) is { } find ? FormatFind(find) : null;
            case Kind.Info: return WriteShownThing(data);
            case Kind.TreasureShipDraw:
                string? prize = GetPrizeName(data);
                return prize == null ? null : Lang.Format("JOE_TREASURE_SHIP_DRAW_MESSAGE", prize);
            case Kind.TreasureShipTrade: return WriteTrade(data);
            case Kind.TreasureShipListRefresh: return Lang.MSG("JOE_TREASURE_SHIP_DRAW_LIST_REFRESH_MESSAGE");
            case Kind.TreasureShipSpecialList: return Lang.MSG("JOE_TREASURE_SHIP_DRAW_LIST_REFRESH_MESSAGE_SPECIAL");
            // This data is free text, so it is escaped first and coloured afterwards; the other
            // way round, the colour markup would be escaped as well.
            case Kind.ClanEventChat: return UIColor.SetColorHtml(UIColor.Color.GREEN, Lang.Escape(data));
            default: return null;
        }
    }

    /// <summary>Reads the IDs of one hero or five. Returns null if one of them is unknown.</summary>
    public static StageUnitScript[]? Heroes(string data)
    {
        string[] ids = data.Split(',');
        // Unknown heroes drop out here, which makes the array shorter than the list of IDs. Five
        // IDs with one unknown give four heroes, and the comparison below then returns null. Order
        // and duplicates are kept.
        StageUnitScript[] heroes = [.. ids.Select(id => StageUnitScript.GET(Id(id))).OfType<StageUnitScript>()];
        return ids.Length is 1 or PlayerLimits.LineupSize && heroes.Length == ids.Length ? heroes : null;
    }

    /// <summary>
    /// Accepts digits only: "12" gives 12, while "-5", " 7", an empty text or a number too large
    /// for an int give 0. Callers rely on 0 not being the ID of a real thing.
    /// </summary>
    public static int Id(string text) =>
        int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out int id) ? id : 0;

    static string? WriteReview(string data)
    {
        if (Heroes(data) is not { } heroes) return null;
        string names = string.Join(Lang.GET_COMMA_WITH_SPACE(), heroes.Select(hero => hero.name));
        return Lang.Format("CHATTING_REVIEW_REGISTER", names);
    }

    /// <summary>Returns the text about an item or a mod that a player shows to others.</summary>
    static string? WriteShownThing(string data)
    {
        // Needs both readable JSON and a known item or mod. If both IDs are known, the item wins.
        if (Read<InfoData>(data) is not { } shown || Thing(shown.item_id, shown.mod_id) is not { } thing) return null;
        string link = UIColor.SetColorHtml(UIColor.Color.YELLOW, $"[{Lang.MSG("DETAIL_INFO")}]");
        return $"{thing.InColor} {link}";
    }

    static string? WriteTrade(string data)
    {
        if (ModScript.GET(Id(data)) is not { } mod) return null;
        // The particle depends on the word before it, so it is taken from the plain name and not
        // from the one with colour.
        return Lang.Format("JOE_TREASURE_SHIP_TRADE_MESSAGE", mod.GetNameWithColor() + Particle(mod.name));
    }

    /// <summary>
    /// Serves rank and tech alike, which differ only in the key. The particle follows the number,
    /// so the value is passed to it as text.
    /// </summary>
    static string? FormatUpgrade(string key, string data) =>
        Read<UpgradeData>(data) is { } raised && StageUnitScript.GET(raised.hero_id) is { } hero
            ? Lang.Format(key, hero.name, raised.value, Particle($"{raised.value}"))
            : null;

    static string? FormatFind(LootingData find)
    {
        var place = (RewardPlace)find.place;
        string where = Lang.MSG($"Place{place}");
        // For this place the data starts with the stage ID: "105,3" looks up stage 105. An unknown
        // stage leaves its part of the text empty but doesn't suppress the news.
        if (place == RewardPlace.World)
            where = string.Format(Lang.Notation, where, StageDataScript.GET(Id(find.data.Split(',')[0]))?.Name);
        // The first match is kept in the order item or mod, skin, hero, because ??= doesn't
        // replace a thing already found.
        var thing = Thing(find.item_id, find.mod_id);
        if (SkinScript.GET(find.skin_id) is { } skin) thing ??= (skin.GetNameWithColor(), skin.Name);
        if (StageUnitScript.GET(find.hero_id) is { } hero)
            thing ??= (UIColor.SetColorHtml(UIColor.Color.YELLOW, hero.name), hero.name);
        // Without a known thing or a name for the place there is no text.
        return thing is var (inColor, name) && where != ""
            ? Lang.Format("GUILD_MEMBER_GET_ALARM", where, inColor, Particle(name))
            : null;
    }

    /// <summary>Returns the name of an item or a mod, with and without colour.</summary>
    static (string InColor, string Name)? Thing(int item, int mod)
    {
        if (ItemScript.GET(item) is { } weapon) return (weapon.GetNameWithColor(), weapon.name);
        return ModScript.GET(mod) is { } bookmark ? (bookmark.GetNameWithColor(), bookmark.name) : null;
    }

    /// <summary>
    /// The first part names the type. Things with an ID need exactly two parts, so "mod,12" is
    /// looked up but "mod" or "mod,12,3" gives null. Gold and chips ignore whatever follows.
    /// </summary>
    static string? GetPrizeName(string data) => data.Split(',') switch
    {
        ["mod", var id] => ModScript.GET(Id(id))?.GetNameWithColor(),
        ["item", var id] => ItemScript.GET(Id(id))?.GetNameWithColor(),
        ["spray", var id] => SprayScript.GET(Id(id))?.GetNameWithColor(),
        ["gold", ..] => Lang.MSG("GOLD"),
        ["chip", ..] => Lang.MSG("CHIP"),
        _ => null,
    };

    /// <summary>
    /// Expects the bare word without markup, and callers place the result directly after it.
    /// </summary>
    static string Particle(string word) => Lang.Instance.ToHangleConsonant3(word);
}
