using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Who stands where on the Long Green. Invented players climb while they play, each week from half of their points to all of them.</summary>
static class LeagueRanking
{
    public const int LineupSize = 5;

    const int Near = 10, AtLeast = 3, Resting = 5, MostUsed = 20;
    const double Spread = 0.1, Stronger = 1.2;

    /// <summary>A Monday before all others, at the hour at which every season begins.</summary>
    static readonly DateTime first = new(1969, 12, 22, 1, 0, 0, DateTimeKind.Utc);

    public static int SeasonAt(DateTime time) => (time - first).Days / 7;

    public static DateTime BeginOf(int season) => first.AddDays(7 * season);

    /// <summary>Where the points of that season are kept beside those of the tales.</summary>
    public static int TableOf(int season) => -season;

    /// <summary>The best first.</summary>
    public static List<Place> GetRanking(RequestContext context, int season) =>
        Ranked(context, TableOf(season), Invented(context, season, context.Content.Bots.All));

    /// <summary>Points of invented players up to now.</summary>
    public static IEnumerable<Place> Invented(RequestContext context, int season, IEnumerable<Bots.Bot> bots)
    {
        var end = BeginOf(season + 1);
        int hours = (int)((context.Now < end ? context.Now : end) - BeginOf(season)).TotalHours;
        var begin = TimeZoneInfo.ConvertTimeFromUtc(BeginOf(season), context.Time.LocalTimeZone);
        int[] played = [.. Enumerable.Range(0, 24).Select(hour => Enumerable.Range(0, hours).Count(passed => begin.AddHours(passed).Hour == hour))];
        return bots.Select(one => new Place(one.nickname, Climbed(one, season, Enumerable.Range(0, 24).Where(one.Plays).Sum(hour => played[hour]))));
    }

    /// <summary>Those of players among the invented ones, the best first.</summary>
    public static List<Place> Ranked(RequestContext context, int table, IEnumerable<Place> invented)
    {
        var players = context.Accounts.Ranking(table).Where(one => one.Id != context.Account.Id).Select(one => new Place(one.Nickname, one.Points))
            .Append(new Place(context.Account.Nickname, context.Account.Points.GetValueOrDefault(table))).ToList();
        var names = players.Select(one => one.Nickname).ToHashSet(); // A developer can sign in as an invented player, who then stands there once.
        return [.. invented.Where(one => !names.Contains(one.Nickname)).Concat(players).Where(one => one.Points > 0).OrderByDescending(one => one.Points)];
    }

    /// <summary>Counts from 1; whoever has as many points was there before.</summary>
    public static int RankOf(IEnumerable<Place> table, string nickname, int points) => 1 + table.Count(one => one.Nickname != nickname && one.Points >= points);

    /// <summary>Who is about as good, but not whom he has just met.</summary>
    public static Account Rival(RequestContext context, LeagueProgress league, int points)
    {
        var near = from place in GetRanking(context, league.Season)
                   where place.Nickname != context.Account.Nickname && !league.Rivals.Contains(place.Nickname)
                   orderby Math.Abs(place.Points - points)
                   let account = context.Find(place.Nickname)
                   where account != null && account.Lineup(LineupKind.League).Count() == LineupSize
                   select account;
        bool isLowest = LeagueGrades.OfPoints(points) == 0;
        Account[] all = [.. near.Take(isLowest ? Near * 2 : Near)]; // Early in a season a few points lie between beginners and everybody else.
        if (isLowest) all = Fair(all, context.Account);
        return all[context.Dice.Next(all.Length)];
    }

    /// <summary>In the lowest class points say little: who has just begun there meets nobody who has raised his five for weeks.</summary>
    static Account[] Fair(Account[] all, Account player)
    {
        double most = Raised(player) * Stronger;
        return [.. all.OrderBy(Raised).TakeWhile((one, place) => place < AtLeast || Raised(one) <= most)];

        static int Raised(Account one) => one.Lineup(LineupKind.League).Sum(hero => hero.r + hero.t);
    }

    /// <summary>Who has half his strength that season, for everybody: some of those who are seen most, never one of the first whom a player meets.</summary>
    public static string WeakenedHeroes(GameContent content, int season)
    {
        int[] seen = [.. content.Bots.All.SelectMany(bot => bot.lineup).Where(id => !content.FirstFriends.Contains(id)).CountBy(id => id)
            .OrderByDescending(one => one.Value).ThenBy(one => one.Key).Take(MostUsed).Select(one => one.Key)];
        new Random(season).Shuffle(seen);
        return string.Join(',', seen.Take(Resting));
    }

    static int Climbed(Bots.Bot bot, int season, int hours)
    {
        double whole = bot.wp * (1 + Spread * (2 * new Random(unchecked(bot.id * 7919 + season)).NextDouble() - 1));
        return (int)(whole * (1 + (double)hours / (7 * bot.Length)) / 2);
    }

    public sealed record Place(string Nickname, int Points);
}
