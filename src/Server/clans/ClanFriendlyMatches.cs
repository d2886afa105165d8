using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The matches that members play against each other when the work is done.</summary>
sealed class ClanFriendlyMatches
{
    /// <summary>Among the invented members.</summary>
    const int ADay = 2;

    /// <summary>How much more often the stronger five wins.</summary>
    const double Edge = 3;

    /// <summary>Nobody looks further back.</summary>
    static readonly TimeSpan lasts = TimeSpan.FromDays(8);

    /// <summary>The oldest first.</summary>
    public List<FriendlyMatchResult> Matches { get; set; } = [];

    /// <summary>Up to here the invented members have played.</summary>
    public DateTime Until { get; set; }

    public void Add(FriendlyMatchResult match)
    {
        Matches.Add(match);
        if (Matches.Count > ClanNews.Most) Matches.RemoveAt(0);
    }

    /// <summary>Some are against a player's five.</summary>
    public void Reach(RequestContext context, Clan clan)
    {
        if (Until < clan.Founded) Until = clan.Founded;
        if (Until < context.Now - lasts) Until = context.Now - lasts;
        var zone = context.Time.LocalTimeZone;
        var matches = new List<FriendlyMatchResult>();
        for (var day = DateOnly.FromDateTime(Until).AddDays(-1); day <= DateOnly.FromDateTime(context.Now); day = day.AddDays(1))
            for (int i = 0; i < ADay; i++)
                if (Draw(context, clan, new(BotChat.HashCode(day.DayNumber * ADay + i, (int)clan.Id)), BotChat.StartOfDay(day, zone)) is { } match)
                    matches.Add(match);
        foreach (var match in matches.OrderBy(one => one.Time)) Add(match);
        Until = context.Now;
    }

    /// <returns>None that was played before, or is to come.</returns>
    FriendlyMatchResult? Draw(RequestContext context, Clan clan, Random dice, DateTime midnight)
    {
        Bots.Bot[] hosts = [.. clan.Members.Select(one => context.Content.Bots.Row(one.Id)).OfType<Bots.Bot>()];
        if (hosts.Length == 0 || clan.Members.Count < 2) return null;
        var asks = hosts[dice.Next(hosts.Length)];
        var time = midnight.AddHours(asks.hours[0] + dice.NextDouble() * asks.Length);
        var others = clan.Members.FindAll(one => one.Id != -asks.id);
        var asked = others[dice.Next(others.Count)];
        if (time <= Until || time > context.Now || asked.Since > time) return null;
        var (one, other) = (context.Content.Bots.Of(asks), Clans.Person(context, asked.Id)!);
        double mine = Math.Pow(Strength(one), Edge), theirs = Math.Pow(Strength(other), Edge);
        return new(time, one.Nickname, other.Nickname, dice.NextDouble() * (mine + theirs) < mine);
    }

    static double Strength(Account account) => 1 + account.Lineup(LineupKind.Friendly).Sum(hero => hero.r + hero.t);

    public sealed record FriendlyMatchResult(DateTime Time, string Asks, string Asked, bool IsWon);
}
