using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The matches that members play against each other when the work is done.</summary>
sealed class Garden
{
    /// <summary>Among the invented members.</summary>
    const int ADay = 2;

    /// <summary>How much more often the stronger five wins.</summary>
    const double Edge = 3;

    /// <summary>Nobody looks further back.</summary>
    static readonly TimeSpan lasts = TimeSpan.FromDays(8);

    /// <summary>The oldest first.</summary>
    public List<Match> Matches { get; set; } = [];

    /// <summary>Up to here the invented members have played.</summary>
    public DateTime Until { get; set; }

    public void Add(Match match)
    {
        Matches.Add(match);
        if (Matches.Count > News.Most) Matches.RemoveAt(0);
    }

    /// <summary>Some are against a player's five.</summary>
    public void Reach(Call call, Company company)
    {
        if (Until < company.Founded) Until = company.Founded;
        if (Until < call.Now - lasts) Until = call.Now - lasts;
        var zone = call.Time.LocalTimeZone;
        var matches = new List<Match>();
        for (var day = DateOnly.FromDateTime(Until).AddDays(-1); day <= DateOnly.FromDateTime(call.Now); day = day.AddDays(1))
            for (int i = 0; i < ADay; i++)
                if (Draw(call, company, new(Murmur.HashCode(day.DayNumber * ADay + i, (int)company.Id)), Murmur.Midnight(day, zone)) is { } match)
                    matches.Add(match);
        foreach (var match in matches.OrderBy(one => one.Time)) Add(match);
        Until = call.Now;
    }

    /// <returns>None that was played before, or is to come.</returns>
    Match? Draw(Call call, Company company, Random dice, DateTime midnight)
    {
        People.Person[] hosts = [.. company.Members.Select(one => call.World.People.Row(one.Id)).OfType<People.Person>()];
        if (hosts.Length == 0 || company.Members.Count < 2) return null;
        var asks = hosts[dice.Next(hosts.Length)];
        var time = midnight.AddHours(asks.hours[0] + dice.NextDouble() * asks.Length);
        var others = company.Members.FindAll(one => one.Id != -asks.id);
        var asked = others[dice.Next(others.Count)];
        if (time <= Until || time > call.Now || asked.Since > time) return null;
        var (one, other) = (call.World.People.Of(asks), Companies.Person(call, asked.Id)!);
        double mine = Math.Pow(Strength(one), Edge), theirs = Math.Pow(Strength(other), Edge);
        return new(time, one.Nickname, other.Nickname, dice.NextDouble() * (mine + theirs) < mine);
    }

    static double Strength(Account account) => 1 + account.Lineup(LineupKind.Friendly).Sum(hero => hero.r + hero.t);

    public sealed record Match(DateTime Time, string Asks, string Asked, bool IsWon);
}
