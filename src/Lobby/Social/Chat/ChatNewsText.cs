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
        byte[] bytes = new byte[data.Length];
        return Convert.TryFromBase64String(data, bytes, out int length)
            ? Encoding.UTF8.GetString(bytes, 0, length)
            : null;
    }

    /// <summary>Reads JSON from a chat message, even if it was escaped twice.</summary>
    public static T? Read<T>(string data)
        where T : class => MessageJson.Read<T>(data) ?? MessageJson.Read<T>(data.Replace("\\", ""));

    public static string? Write(Kind kind, string data) => kind switch
    {
        Kind.Review => Heroes(data) is { } heroes
            ? Lang.Format("CHATTING_REVIEW_REGISTER",
                string.Join(Lang.GET_COMMA_WITH_SPACE(), heroes.Select(hero => hero.name)))
            : null,
        Kind.WeekReward =>
            WeeklyRewardScript.GET(Id(data)) is { } table ? Lang.Format("CHATTING_WEEK_REWARD", table.name) : null,
        Kind.RankUp => FormatUpgrade("CHATTING_HERO_RANK_UP", data),
        Kind.TechUp => FormatUpgrade("CHATTING_HERO_TECH_UP", data),
        Kind.Looting => Read<LootingData>(data) is { } find ? FormatFind(find) : null,
        Kind.Info => Read<InfoData>(data) is { } shown && Thing(shown.item_id, shown.mod_id) is { } thing
            ? $"{thing.InColor} {UIColor.SetColorHtml(UIColor.Color.YELLOW, $"[{Lang.MSG("DETAIL_INFO")}]")}"
            : null,
        Kind.TreasureShipDraw =>
            GetPrizeName(data) is { } netted ? Lang.Format("JOE_TREASURE_SHIP_DRAW_MESSAGE", netted) : null,
        Kind.TreasureShipTrade =>
            ModScript.GET(Id(data)) is { } traded
                ? Lang.Format("JOE_TREASURE_SHIP_TRADE_MESSAGE", traded.GetNameWithColor() + Particle(traded.name))
                : null,
        Kind.TreasureShipListRefresh => Lang.MSG("JOE_TREASURE_SHIP_DRAW_LIST_REFRESH_MESSAGE"),
        Kind.TreasureShipSpecialList => Lang.MSG("JOE_TREASURE_SHIP_DRAW_LIST_REFRESH_MESSAGE_SPECIAL"),
        Kind.ClanEventChat => UIColor.SetColorHtml(UIColor.Color.GREEN, Lang.Escape(data)),
        _ => null,
    };

    /// <summary>Reads the IDs of one hero or five. Returns null if one of them is unknown.</summary>
    public static StageUnitScript[]? Heroes(string data)
    {
        string[] ids = data.Split(',');
        StageUnitScript[] heroes = [.. ids.Select(id => StageUnitScript.GET(Id(id))).OfType<StageUnitScript>()];
        return ids.Length is 1 or PlayerLimits.LineupSize && heroes.Length == ids.Length ? heroes : null;
    }

    public static int Id(string text) =>
        int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out int id) ? id : 0;

    static string? FormatUpgrade(string key, string data) =>
        Read<UpgradeData>(data) is { } raised && StageUnitScript.GET(raised.hero_id) is { } hero
            ? Lang.Format(key, hero.name, raised.value, Particle($"{raised.value}"))
            : null;

    static string? FormatFind(LootingData find)
    {
        var place = (RewardPlace)find.place;
        string where = Lang.MSG($"Place{place}");
        if (place == RewardPlace.World)
            where = string.Format(Lang.Notation, where, StageDataScript.GET(Id(find.data.Split(',')[0]))?.Name);
        var thing = Thing(find.item_id, find.mod_id);
        if (SkinScript.GET(find.skin_id) is { } skin) thing ??= (skin.GetNameWithColor(), skin.Name);
        if (StageUnitScript.GET(find.hero_id) is { } hero)
            thing ??= (UIColor.SetColorHtml(UIColor.Color.YELLOW, hero.name), hero.name);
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

    static string? GetPrizeName(string data) => data.Split(',') switch
    {
        ["mod", var id] => ModScript.GET(Id(id))?.GetNameWithColor(),
        ["item", var id] => ItemScript.GET(Id(id))?.GetNameWithColor(),
        ["spray", var id] => SprayScript.GET(Id(id))?.GetNameWithColor(),
        ["gold", ..] => Lang.MSG("GOLD"),
        ["chip", ..] => Lang.MSG("CHIP"),
        _ => null,
    };

    static string Particle(string word) => Lang.Instance.ToHangleConsonant3(word);
}
