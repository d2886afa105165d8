using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Friendly matches between the members of a clan.</summary>
sealed class ClanFriendlyMatches
{
    /// <summary>Number of simulated matches between bots each day.</summary>
    const int MatchesADay = 2;

    /// <summary>
    /// Exponent that turns the strength of two lineups into their chances to win. A higher one favours the stronger
    /// lineup.
    /// </summary>
    const double StrengthExponent = 3;

    /// <summary>Maximum time that is simulated at once. Older matches would not be displayed.</summary>
    static readonly TimeSpan longestSimulation = TimeSpan.FromDays(8);

    /// <summary>Results of the most recent matches, oldest first.</summary>
    public List<FriendlyMatchResult> Matches { get; set; } = [];

    /// <summary>Time up to which the matches of bots were simulated.</summary>
    public DateTime Until { get; set; }

    public void Add(FriendlyMatchResult match)
    {
        Matches.Add(match);
        if (Matches.Count > ClanNews.MostEntries) Matches.RemoveAt(0);
    }

    /// <summary>Simulates the bots' matches up to now. Their opponents may be players.</summary>
    public void AdvanceToNow(RequestContext context, Clan clan)
    {
        if (Until < clan.Founded) Until = clan.Founded;
        if (Until < context.Now - longestSimulation) Until = context.Now - longestSimulation;
        var zone = context.Time.LocalTimeZone;
        var matches = new List<FriendlyMatchResult>();
        for (var day = DateOnly.FromDateTime(Until).AddDays(-1); day <= DateOnly.FromDateTime(context.Now); day =
            day.AddDays(1))
            for (int i = 0; i < MatchesADay; i++)
                if (SimulateMatch(context, clan, new(BotChat.HashCode(day.DayNumber * MatchesADay + i, (int)clan.Id)),
                    BotChat.StartOfDay(day, zone))
                    is { } match)
                {
                    matches.Add(match);
                }
        foreach (var match in matches.OrderBy(one => one.Time)) Add(match);
        Until = context.Now;
    }

    /// <summary>Simulates the next friendly match between members.</summary>
    /// <returns>Null if the match isn't due yet or was simulated before.</returns>
    FriendlyMatchResult? SimulateMatch(RequestContext context, Clan clan, Random dice, DateTime midnight)
    {
        // So the result doesn't depend on when the day is simulated.
        var members = clan.Members.FindAll(member => member.Since <= midnight);
        Bots.Bot[] hosts = [.. members.Select(member => context.Content.Bots.FindById(member.Id)).OfType<Bots.Bot>()];
        if (hosts.Length == 0 || members.Count < 2) return null;
        var host = hosts[dice.Next(hosts.Length)];
        var time = midnight.AddHours(host.hours[0] + dice.NextDouble() * host.Length);
        var others = members.FindAll(member => member.Id != -host.id);
        var guest = others[dice.Next(others.Count)];
        if (time <= Until || time > context.Now) return null;
        var hostAccount = context.Content.Bots.CreateAccount(host);
        var guestAccount = Clans.FindAccount(context, guest.Id)!;
        double hostChance = ChanceOf(hostAccount), guestChance = ChanceOf(guestAccount);
        bool isHostWinner = dice.NextDouble() * (hostChance + guestChance) < hostChance;
        return new(time, hostAccount.Nickname, guestAccount.Nickname, isHostWinner);
    }

    /// <summary>Chance to win, to be compared with that of the other player.</summary>
    static double ChanceOf(Account account)
    {
        int levels = account.GetLineup(LineupKind.Friendly).Sum(hero => hero.r + hero.t);
        return Math.Pow(1 + levels, StrengthExponent);
    }

    public sealed record FriendlyMatchResult(DateTime Time, string Asks, string Asked, bool IsWon);
}
