using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Attendance of a company: a page of fifty answers, one a day from each member. A full one
/// pays everybody and makes room for the next at midnight.</summary>
sealed class ClanAttendanceProgress
{
    public const int Contribution = 10;

    /// <summary>On the present page.</summary>
    public int Answers { get; set; }

    /// <summary>Up to here the invented members are counted.</summary>
    public DateTime Until { get; set; }

    /// <summary>Players who have answered today.</summary>
    public List<long> Today { get; set; } = [];

    /// <summary>Those who have fetched their gold for this page.</summary>
    public List<long> Paid { get; set; } = [];

    public void Answer(RequestContext context, Clan clan, Member member, DateTime now)
    {
        member.Answers++;
        if (Answers == ClanLimits.AttendancePage) return;
        if (++Answers == ClanLimits.AttendancePage) clan.AddNews(context, now, ClanNews.ClanNewsKind.RollCall);
    }

    /// <summary>Invented members answer when their hours begin; what nobody has fetched by midnight comes by letter.</summary>
    public void Reach(RequestContext context, Clan clan)
    {
        if (Until < clan.Founded) Until = clan.Founded;
        while (Until < context.Now)
        {
            var midnight = Until.Date.AddDays(1);
            var next = midnight < context.Now ? midnight : context.Now;
            foreach (var member in clan.Members)
                if (context.Content.Bots.Row(member.Id) is { } bot && Begins(bot, context.Time.LocalTimeZone) is var hour && member.Since <= hour
                    && Until < hour && hour <= next)
                    Answer(context, clan, member, hour);
            Until = next;
            if (next == midnight) Turn(context, clan);
        }
    }

    DateTime Begins(Bots.Bot bot, TimeZoneInfo zone)
    {
        var hour = Until.Date.AddHours(bot.hours[0]) - zone.GetUtcOffset(Until);
        return hour.Date < Until.Date ? hour.AddDays(1) : hour.Date > Until.Date ? hour.AddDays(-1) : hour;
    }

    void Turn(RequestContext context, Clan clan)
    {
        Today.Clear();
        if (Answers < ClanLimits.AttendancePage) return;
        foreach (var member in clan.Members)
            if (member.Id > 0 && !Paid.Contains(member.Id) && Until > clan.RewardedUntil)
                context.Accounts.Get(member.Id).Write(new(RewardPlace.ClanAttendance), context.Now).gold = context.Content.Economy.company.roll_call;
        Answers = 0;
        Paid.Clear();
    }
}
