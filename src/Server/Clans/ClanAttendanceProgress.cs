using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Attendance of a clan: its members' daily check-ins, one a day for each. When <see cref="ClanLimits.AttendancePage"/>
/// check-ins are reached, every member gets a reward, and the count starts again at midnight.
/// </summary>
sealed class ClanAttendanceProgress
{
    public const int Contribution = 10; // Contribution points that a member gets for each roll call.

    /// <summary>Number of check-ins that count towards the clan's current reward.</summary>
    public int Answers { get; set; }

    /// <summary>Time up to which the attendance of bots was simulated.</summary>
    public DateTime Until { get; set; }

    /// <summary>Account IDs of the players who have checked in today.</summary>
    public List<long> Today { get; set; } = [];

    /// <summary>Account IDs of the players who have already received the current reward.</summary>
    public List<long> Paid { get; set; } = [];

    public void CountCheckIn(RequestContext context, Clan clan, Member member, DateTime now)
    {
        member.Answers++;
        if (Answers == ClanLimits.AttendancePage) return;
        if (++Answers == ClanLimits.AttendancePage) clan.AddNews(context, now, ClanNewsKind.RollCall);
    }

    /// <summary>
    /// Simulates attendance up to now. Bots attend when their playing hours begin. Rewards that weren't fetched by
    /// midnight are sent by mail.
    /// </summary>
    public void AdvanceToNow(RequestContext context, Clan clan)
    {
        if (Until < clan.Founded) Until = clan.Founded;
        while (Until < context.Now)
        {
            var midnight = Until.Date.AddDays(1);
            var next = midnight < context.Now ? midnight : context.Now;
            foreach (var member in clan.Members)
            {
                if (context.Content.Bots.FindById(member.Id) is not { } bot) continue;
                var hour = GetStartOfPlay(bot, context.Time.LocalTimeZone);
                if (member.Since <= hour && Until < hour && hour <= next) CountCheckIn(context, clan, member, hour);
            }
            Until = next;
            if (next == midnight) BeginPage(context, clan);
        }
    }

    /// <summary>Returns when a bot begins to play on this day.</summary>
    DateTime GetStartOfPlay(Bots.Bot bot, TimeZoneInfo zone)
    {
        var hour = Until.Date.AddHours(bot.hours[0]) - zone.GetUtcOffset(Until);
        if (hour.Date < Until.Date) return hour.AddDays(1);
        return hour.Date > Until.Date ? hour.AddDays(-1) : hour;
    }

    void BeginPage(RequestContext context, Clan clan)
    {
        Today.Clear();
        if (Answers < ClanLimits.AttendancePage) return;
        foreach (var member in clan.Members)
            if (member.Id > 0 && !Paid.Contains(member.Id) && Until > clan.RewardedUntil)
                context.Accounts.Get(member.Id)
                    .AddLetter(new(RewardPlace.ClanAttendance), context.Now).gold =
                    context.Content.Economy.company.roll_call;
        Answers = 0;
        Paid.Clear();
    }
}
