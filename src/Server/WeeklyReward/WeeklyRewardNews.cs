using System.Globalization;

namespace Fablemarch.Server;

/// <summary>
/// Announces the leaders of weekly rankings in the chat: one bot each day, and players when they take the lead.
/// </summary>
static class WeeklyRewardNews
{
    /// <summary>Time of day for the bots' announcement: the hour in the server's local time.</summary>
    const double AnnouncementHour = 12.4;

    public static IEnumerable<ChatEntry> CreateNews(DateOnly date, GameContent content, TimeZoneInfo zone)
    {
        var noon = BotChat.StartOfDay(date, zone).AddHours(AnnouncementHour);
        var kind = (WeeklyRewardKind)(1 + date.DayNumber % content.WeeklyRewards.Count);
        var best = BotWeeklyPoints.GetPlaces(content, RankingPeriod.At(noon, isMonth: false), kind, noon, zone)
            .MaxBy(place => place.Points)!;
        yield return News(noon, best.Nickname, kind);
    }

    /// <summary>Whether an announced leader still leads the ranking. A player may have overtaken a bot.</summary>
    public static bool IsTrue(RequestContext context, ChatEntry one)
    {
        if (one.Kind != ChatEntry.ChatEntryKind.WeekReward) return true;
        var period = RankingPeriod.At(one.Time, isMonth: false);
        var kind = (WeeklyRewardKind)int.Parse(one.Body, CultureInfo.InvariantCulture);
        int points = BotWeeklyPoints.GetPlaces(context.Content, period, kind, one.Time, context.Time.LocalTimeZone)
            .First(place => place.Nickname == one.Nickname).Points;
        return context.Accounts.Summaries.PointsIn(period.TableOf(kind)).CountAbove(points) == 0;
    }

    /// <summary>Sends a chat message to all players if the player has reached the first place of a ranking.</summary>
    /// <param name="before">Points that the player had before.</param>
    public static void AnnounceLeader(RequestContext context, WeeklyRewardKind kind, int before, int points)
    {
        int best = WeeklyRewardRankings.Table(context, RankingPeriod.At(context.Now, isMonth: false), kind)
            .Where(place => place.Nickname != context.Account.Nickname)
            .Select(place => place.Points).FirstOrDefault();
        if (before <= best && points > best)
            ChatMessages.SendToAll(context, News(context.Now, context.Account.Nickname, kind));
    }

    static ChatEntry News(DateTime time, string nickname, WeeklyRewardKind kind) =>
        new(time, nickname, ChatEntry.ChatEntryKind.WeekReward, ((int)kind).ToString(CultureInfo.InvariantCulture));
}
