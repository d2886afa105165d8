using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Ranking of a League season, with players and bots. Within a week the points of a bot rise from half of its total to
/// the whole, during the hours in which it plays.
/// </summary>
static class LeagueRanking
{
    /// <summary>
    /// Number of players with the nearest points from whom an opponent is drawn. In the lowest grade it is doubled.
    /// </summary>
    public const int NearestCandidates = 10;

    /// <summary>
    /// Number of heroes who are weakened in a season (WeakenedCount). They are drawn from the heroes whom bots use most
    /// (MostUsedCount).
    /// </summary>
    const int WeakenedCount = 5, MostUsedCount = 20;

    // Largest deviation of a bot's points from its usual ones in a season: 0.1 means up to 10 % more or less.
    const double PointsSpread = 0.1;
    // Highest strength of opponents in the lowest grade, as a multiple of the player's own.
    const double Stronger = 1.2;

    /// <summary>Start of season 0, a Monday. Every season begins at this hour.</summary>
    static readonly DateTime first = new(1969, 12, 22, 1, 0, 0, DateTimeKind.Utc);

    public static int SeasonAt(DateTime time) => (time - first).Days / 7;

    public static DateTime BeginOf(int season) => first.AddDays(7 * season);

    /// <summary>Key of a season in <see cref="Account.Points"/>, which also contains the scores of stages.</summary>
    public static int TableOf(int season) => -season;

    /// <summary>Ranking of a season, best first.</summary>
    public static Ranking GetRanking(RequestContext context, int season) =>
        MergeWithPlayers(context, TableOf(season), GetBotPlaces(context, season));

    /// <summary>All bots with the League points that they have now in a season.</summary>
    public static IReadOnlyList<Ranking.Place> GetBotPlaces(RequestContext context, int season)
    {
        var end = BeginOf(season + 1);
        return context.Content.Bots.GetPlaces(TableOf(season), BeginOf(season),
            context.Now < end ? context.Now : end, context.Time.LocalTimeZone,
            (bot, hours) => GetGainedPoints(bot, season, bot.CountDays(hours)));
    }

    /// <summary>
    /// Merges bots with all players who have points in a ranking table, best first. Of several with equal points, the
    /// player of this request comes first, and bots come last.
    /// </summary>
    public static Ranking MergeWithPlayers(RequestContext context, int table, IEnumerable<Ranking.Place> invented)
    {
        var (account, summaries) = (context.Account, context.Accounts.Summaries);
        int own = account.Points.GetValueOrDefault(table);
        // A developer can sign in as a bot, which is then listed only once.
        var bots = invented.Where(place => place.Points > 0 && place.Nickname != account.Nickname
            && summaries.Find(place.Nickname)?.PointsIn(table) is null or 0);
        return new(summaries, table, before: own > 0 ? [new(account.Nickname, own)] : [], after: bots,
            except: account.Id);
    }

    /// <summary>Places of the entries of a ranking, from 1. Entries with equal points share one.</summary>
    /// <param name="table">The entries, best first.</param>
    public static int[] RanksOf(Ranking.Place[] table) =>
        Array.ConvertAll(table, place => 1 + Array.FindIndex(table, other => other.Points == place.Points));

    /// <summary>
    /// Picks an opponent with about as many points, but none of the player's last opponents. Changes to the opponent's
    /// account aren't saved.
    /// </summary>
    public static Account DrawOpponent(RequestContext context, LeagueProgress league, int points)
    {
        string[] excluded = [context.Account.Nickname, .. league.Rivals];
        var nearest = GetRanking(context, league.Season).NearestTo(points)
            .Where(place => !excluded.Contains(place.Nickname));
        var rivals = nearest.Select(place => Find(place.Nickname)).OfType<Account>()
            .Where(account => account.GetLineup(LineupKind.League).Count() == PlayerLimits.LineupSize);
        bool isLowest = LeagueGrades.OfPoints(points) == 0;
        // Early in a season, a few points separate beginners from everybody else.
        Account[] all = [.. rivals.Take(isLowest ? NearestCandidates * 2 : NearestCandidates)];
        if (isLowest) all = RemoveStronger(all, context.Account);
        return all[context.Dice.Next(all.Length)];

        Account? Find(string nickname) =>
            context.Accounts.Summaries.Find(nickname) is { } player
                ? context.Accounts.Read(player.Id)
                : context.Content.Bots.Find(nickname);
    }

    /// <summary>
    /// Removes opponents whose heroes are much stronger than the player's. If all are, only the weakest remain. Used
    /// for the lowest grade, in which points say little about strength.
    /// </summary>
    static Account[] RemoveStronger(Account[] all, Account player)
    {
        double most = Math.Max(Raised(player) * Stronger, all.Min(Raised));
        return [.. all.Where(account => Raised(account) <= most)];

        static int Raised(Account account) => account.GetLineup(LineupKind.League).Sum(hero => hero.r + hero.t);
    }

    /// <summary>
    /// IDs of the heroes who have half their strength in a season, separated by commas. They are popular heroes, but
    /// none of a new player's first ones.
    /// </summary>
    public static string WeakenedHeroes(GameContent content, int season)
    {
        var uses = content.Bots.All.SelectMany(bot => bot.lineup).Where(id => !content.FirstHeroes.Contains(id))
            .CountBy(id => id);
        int[] mostUsed = [.. uses.OrderByDescending(pair => pair.Value).ThenBy(pair => pair.Key).Take(MostUsedCount)
            .Select(pair => pair.Key)];
        new Random(season).Shuffle(mostUsed);
        return string.Join(',', mostUsed.Take(WeakenedCount));
    }

    static int GetGainedPoints(Bots.Bot bot, int season, double days)
    {
        double whole = bot.wp * Bots.Vary(PointsSpread, seed: unchecked(bot.id * 7919 + season));
        return (int)(whole * (1 + days / 7) / 2);
    }
}
