using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Chat news about items that bots have found. Players of all languages see them.</summary>
static class BotDropNews
{
    const int NewsAnHour = 6; // Number of messages by bots in an hour.
    const int PlaceBall = 4; // Number that stands for balls as the place where something was found.

    public static IEnumerable<ChatEntry> CreateNews(DateOnly date, GameContent content, TimeZoneInfo zone)
    {
        var midnight = BotChat.StartOfDay(date, zone);
        var things = FindNewsworthy(content);
        for (int hour = 0; hour < 24; hour++)
        {
            var awake = content.Bots.All.Where(bot => bot.IsOnline(hour)).ToArray();
            var dice = new Random(BotChat.HashCode(date.DayNumber, hour + 1000));
            for (int i = 0; i < NewsAnHour && awake.Length > 0; i++)
            {
                var who = awake[dice.Next(awake.Length)];
                var find = things[dice.Next(things.Length)];
                if (find.hero_id == 0 || !who.lineup.Contains(find.hero_id))
                    yield return new(midnight.AddHours(hour + (i + dice.NextDouble()) / NewsAnHour), who.nickname,
                        ChatEntry.ChatEntryKind.Find, MessageJson.Write(find));
            }
        }
    }

    /// <summary>Whether finding such an item becomes news. The game has the same rule.</summary>
    public static bool IsNews(ItemRow item) => item is { Rank: >= 2, Grade: >= 4 };

    static LootingData[] FindNewsworthy(GameContent content)
    {
        var all = new List<LootingData>();
        foreach (var (id, item) in content.Items)
            if (IsNews(item)) all.Add(new() { place = PlaceBall, item_id = id });
        foreach (var (id, rank) in content.ModRanks)
            if (rank == Rarity.Super) all.Add(new() { place = PlaceBall, mod_id = id });
        foreach (var (id, skin) in content.Skins)
            if (skin.Rank == Rarity.Legendary) all.Add(new() { place = PlaceBall, skin_id = id });
        foreach (int id in content.Heroes.Keys) all.Add(new() { place = PlaceBall, hero_id = id });
        return [.. all];
    }
}
