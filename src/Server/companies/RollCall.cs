using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Attendance of a company: a page of fifty answers, one a day from each member. A full one
/// pays everybody and makes room for the next at midnight.</summary>
sealed class RollCall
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

    public void Answer(Call call, Company company, Member member, DateTime now)
    {
        member.Answers++;
        if (Answers == CompanyLimits.RollCall) return;
        if (++Answers == CompanyLimits.RollCall) company.Tell(call, now, News.Of.RollCall);
    }

    /// <summary>Invented members answer when their hours begin; what nobody has fetched by midnight comes by letter.</summary>
    public void Reach(Call call, Company company)
    {
        if (Until < company.Founded) Until = company.Founded;
        while (Until < call.Now)
        {
            var midnight = Until.Date.AddDays(1);
            var next = midnight < call.Now ? midnight : call.Now;
            foreach (var member in company.Members)
                if (call.World.People.Row(member.Id) is { } person && Begins(person, call.Time.LocalTimeZone) is var hour && member.Since <= hour
                    && Until < hour && hour <= next)
                    Answer(call, company, member, hour);
            Until = next;
            if (next == midnight) Turn(call, company);
        }
    }

    DateTime Begins(People.Person person, TimeZoneInfo zone)
    {
        var hour = Until.Date.AddHours(person.hours[0]) - zone.GetUtcOffset(Until);
        return hour.Date < Until.Date ? hour.AddDays(1) : hour.Date > Until.Date ? hour.AddDays(-1) : hour;
    }

    void Turn(Call call, Company company)
    {
        Today.Clear();
        if (Answers < CompanyLimits.RollCall) return;
        foreach (var member in company.Members)
            if (member.Id > 0 && !Paid.Contains(member.Id) && Until > company.Lived)
                call.Accounts.Get(member.Id).Write(new(Origin.Place.ClanAttendance), call.Now).gold = call.World.Economy.company.roll_call;
        Answers = 0;
        Paid.Clear();
    }
}
