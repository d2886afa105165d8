using System.Collections.Concurrent;

namespace Fablemarch.Server;

/// <summary>
/// Chat lines of the bots. They are calculated from bots and date, so all players see the same lines, even after a
/// restart.
/// </summary>
sealed class BotChat(GameContent content, BotChat.TalkFile talkFile)
{
    const int MostDaysKept = 40; // When the cache contains the chat of so many days, it is emptied.

    readonly ConcurrentDictionary<(DateOnly, string, TimeZoneInfo), List<ChatEntry>> days = [];

    /// <summary>Lines after one moment, up to and including another, oldest first.</summary>
    public IEnumerable<ChatEntry> Between(DateTime after, DateTime until, string language, TimeZoneInfo zone)
    {
        // Lines after midnight belong to the day before, also where that is another date.
        var first = DateOnly.FromDateTime(after.AddDays(-2));
        var days = Enumerable.Range(0, Math.Max(0, (int)(until - after).TotalDays + 5)).Select(first.AddDays);
        var entries = days.SelectMany(day => GetLinesOfDay(day, language, zone));
        return entries.Where(entry => entry.Time > after && entry.Time <= until).OrderBy(entry => entry.Time);
    }

    /// <summary>All lines of a day. They are cached because they are needed for every chat line.</summary>
    List<ChatEntry> GetLinesOfDay(DateOnly day, string language, TimeZoneInfo zone)
    {
        if (days.TryGetValue((day, language, zone), out var known)) return known;
        if (days.Count > MostDaysKept) days.Clear();
        return days[(day, language, zone)] =
        [
            .. CreateLines(day, language, zone),
            .. BotDropNews.CreateNews(day, content, zone),
            .. WeeklyRewardNews.CreateNews(day, content, zone),
        ];
    }

    /// <summary>
    /// Lines that bots write on a day, oldest first. The day goes on after midnight. No text is repeated within an
    /// hour.
    /// </summary>
    public List<ChatEntry> CreateLines(DateOnly date, string language, TimeZoneInfo zone)
    {
        var bots = content.Bots.All.Where(bot => bot.lang == language).ToList();
        if (bots.Count == 0) return [];
        var dice = new Random(HashCode(date.DayNumber, bots[0].id));
        var written = talkFile.talks.SelectMany(talk => PlayDialogue(talk, bots, dice, language)).ToList();
        foreach (var (hour, who) in SpreadLines(bots, dice)) written.Add((hour, who, Fresh(who.voice, hour)));
        var midnight = StartOfDay(date, zone);
        return [.. written.OrderBy(one => one.Hour)
            .Select(one =>
                new ChatEntry(midnight.AddHours(one.Hour), one.Who.nickname, ChatEntry.ChatEntryKind.Words, one.Text))];

        string Fresh(string voice, double hour)
        {
            string[] texts = [.. talkFile.lines[voice].Select(line => line[language])];
            dice.Shuffle(texts);
            var recent = written.Where(one => Math.Abs(one.Hour - hour) <= 1).Select(one => one.Text).ToHashSet();
            return texts.FirstOrDefault(text => !recent.Contains(text), texts[0]);
        }
    }

    /// <summary>The moment in UTC from which local hours are counted, also on a day when clocks are changed.</summary>
    public static DateTime StartOfDay(DateOnly date, TimeZoneInfo zone)
    {
        var noon = date.ToDateTime(new TimeOnly(12, 0));
        return DateTime.SpecifyKind(noon - zone.GetUtcOffset(noon) - TimeSpan.FromHours(12), DateTimeKind.Utc);
    }

    public static int HashCode(int one, int other) => unchecked(one * 397 ^ other * 7919);

    /// <summary>
    /// Spreads the lines of each bot evenly over the hours in which it plays. Each hour in which a bot plays gets at
    /// least one line.
    /// </summary>
    static List<(double Hour, Bots.Bot Who)> SpreadLines(List<Bots.Bot> bots, Random dice)
    {
        var awake = bots.SelectMany(bot => Enumerable.Range(bot.hours[0], bot.Length)).ToHashSet();
        while (true)
        {
            var all = new List<(double Hour, Bots.Bot Who)>();
            foreach (var bot in bots)
                for (double i = dice.NextDouble(); i < bot.lines_a_day; i++)
                    all.Add((bot.hours[0] + Math.Floor(i * bot.Length / bot.lines_a_day) + dice.NextDouble(), bot));
            if (awake.IsSubsetOf(all.Select(one => (int)one.Hour))) return all;
        }
    }

    /// <summary>
    /// A dialogue between bots, at an hour in which all of them play. Each role is given to a bot with the right voice.
    /// </summary>
    static IEnumerable<(double Hour, Bots.Bot Who, string Text)> PlayDialogue(Dictionary<string, string>[] talk,
        List<Bots.Bot> bots, Random dice, string language)
    {
        var cast = talk.Select(line => line["voice"]).Distinct().ToDictionary(voice => voice, Choose);
        int[] hours = [.. Enumerable.Range(0, 28).Where(hour => cast.Values.All(bot => IsAwake(bot, hour)))];
        if (hours.Length == 0) yield break;
        double at = hours[dice.Next(hours.Length)] + dice.NextDouble() * 0.9;
        foreach (var line in talk)
        {
            yield return (at, cast[line["voice"]], line[language]);
            at += dice.Next(5, 21) / 3600.0;
        }

        Bots.Bot Choose(string voice) => bots.Where(bot => bot.voice == voice).MinBy(_ => dice.Next())!;
    }

    /// <param name="hour">Hour of the day. Hours after midnight count on from 24.</param>
    static bool IsAwake(Bots.Bot bot, int hour) => bot.hours[0] <= hour && hour < bot.hours[0] + bot.Length;

    /// <summary>The file content/world/talk.json: lines by voice, and short dialogues, in all languages.</summary>
    public sealed record TalkFile(Dictionary<string, Dictionary<string, string>[]> lines,
        Dictionary<string, string>[][] talks);
}
