using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Weekly and monthly rankings. Every battle counts for both. The first request after the end of a period calculates
/// the rewards.
/// </summary>
static class WeeklyRewardRankings
{
    const int PointsPerRankedPoint = 1000; // Points of a battle that give one point in the weekly and monthly rankings.

    /// <summary>How many weeks or months back the server looks for old points to delete.</summary>
    const int PeriodsToCleanUp = 60;

    /// <summary>
    /// Number of weeks, and of months, of which a player's points are kept at most, even if the clock may be wrong.
    /// </summary>
    const int MostPeriods = 20;

    /// <summary>
    /// The player's state, with the rewards of weeks and months that have ended since the last request.
    /// </summary>
    public static WeeklyRewardProgress Of(RequestContext context)
    {
        var mine = context.Account.WeeklyRewards;
        RankingPeriod week = RankingPeriod.At(context.Now, isMonth: false),
            month = RankingPeriod.At(context.Now, isMonth: true);
        if (mine.Week != week.Number) (mine.Weekly, mine.Week) = (Turn(mine.Week, week), week.Number);
        if (mine.Month != month.Number) (mine.Monthly, mine.Month) = (Turn(mine.Month, month), month.Number);
        return mine;

        WeeklyRewardProgress.Prize? Turn(int last, RankingPeriod now)
        {
            // Old points are deleted only when a single week or month has passed. After a longer jump the clock may be
            // wrong.
            if (last == now.Last.Number) RemoveOldPoints(context.Account, now);
            foreach (var old in RankingPeriod.All(context.Account.Points.Keys, now.IsMonth).Skip(MostPeriods).ToList())
                RemovePoints(context.Account, old);
            return PrizeOf(context, now.Last);
        }
    }

    /// <summary>Takes the waiting reward; null if there is none. The caller pays it.</summary>
    public static WeeklyRewardProgress.Prize? Take(RequestContext context, bool isMonth)
    {
        var mine = Of(context);
        var prize = isMonth ? mine.Monthly : mine.Weekly;
        if (isMonth) mine.Monthly = null;
        else mine.Weekly = null;
        if (prize == null) return null;
        int past = RankingPeriod.At(context.Now, isMonth).Last.TableOf(default);
        var (gold, chip) = mine.PaidFor(past);
        mine.Paid[past] = [gold + prize.Gold, chip + prize.Chip];
        return prize;
    }

    static void RemoveOldPoints(Account account, RankingPeriod now)
    {
        for (int ago = 2; ago < PeriodsToCleanUp; ago++)
            RemovePoints(account, now with { Number = now.Number - ago });
    }

    static void RemovePoints(Account account, RankingPeriod past)
    {
        foreach (int table in account.Points.Keys.Where(past.Has).ToList()) account.Points.Remove(table);
        account.WeeklyRewards.Paid.Remove(past.TableOf(default));
    }

    public static void Add(RequestContext context, WeeklyRewardKind kind, int points)
    {
        Of(context);
        if (points <= 0) return;
        foreach (bool isMonth in (ReadOnlySpan<bool>)[false, true])
        {
            int table = RankingPeriod.At(context.Now, isMonth).TableOf(kind),
                before = context.Account.Points.GetValueOrDefault(table);
            context.Account.Points[table] = before + points;
            if (!isMonth) WeeklyRewardNews.AnnounceLeader(context, kind, before, before + points);
        }
    }

    /// <summary>
    /// Adds the points by which a result exceeds the best one of the day, so that only the best result counts.
    /// </summary>
    static void AddBest(RequestContext context, WeeklyRewardKind kind, int points)
    {
        var today = Today(context);
        int before = today.Best.GetValueOrDefault(kind);
        if (points / PointsPerRankedPoint <= before) return;
        today.Best[kind] = points / PointsPerRankedPoint;
        Add(context, kind, points / PointsPerRankedPoint - before);
    }

    /// <summary>Counts a battle. League points are added by <see cref="LeagueSeason.Count"/>.</summary>
    public static void Count(RequestContext context, FinishedBattle one)
    {
        Add(context, WeeklyRewardKind.SummonParts, one.Parts);
        if (one.Kind == CurrentBattle.Kind.Summon) AddBest(context, WeeklyRewardKind.SummonPoints, one.Points);
        if (!one.IsWon) return;
        Add(context, WeeklyRewardKind.WinningHeroes, one.Heroes.Count(Today(context).Heroes.Add));
        if (one.Kind == CurrentBattle.Kind.Defence) AddBest(context, WeeklyRewardKind.DefencePoints, one.Points);
        if (one.Kind == CurrentBattle.Kind.Tombstone) Add(context, WeeklyRewardKind.TombstoneWins, one.Place + 1);
        if (one.Kind != CurrentBattle.Kind.World) return;
        Add(context, WeeklyRewardKind.WonStages, 1);
        Add(context, WeeklyRewardKind.StagePoints, one.Points / PointsPerRankedPoint);
        Add(context, WeeklyRewardKind.ChallengeLevels, one.Level);
    }

    /// <summary>The ranking of players and bots, best first.</summary>
    public static List<LeagueRanking.Place> Table(RequestContext context, RankingPeriod period, WeeklyRewardKind kind)
    {
        var until = context.Now < period.Next.Begin ? context.Now : period.Next.Begin;
        return LeagueRanking.Ranked(context, period.TableOf(kind),
            context.Content.Bots.All.Select(bot =>
                new LeagueRanking.Place(bot.nickname, Invented(context.Content.Bots, bot, period, kind, until))));
    }

    /// <summary>The player's places in all rankings in which they have points.</summary>
    public static RewardData[] PlacesOf(RequestContext context, RankingPeriod period) =>
    [
        .. from id in context.Content.WeeklyRewards.Keys
           let points = context.Account.Points.GetValueOrDefault(period.TableOf((WeeklyRewardKind)id))
           where points > 0
           select new RewardData { id = id,
               rank =
                   LeagueRanking.RankOf(Table(context, period, (WeeklyRewardKind)id), context.Account.Nickname,
                       points) },
    ];

    static WeeklyRewardProgress.Prize? PrizeOf(RequestContext context, RankingPeriod past)
    {
        var places = PlacesOf(context, past);
        // Part of the reward was already paid if a clock that ran ahead ended the period too soon.
        var paid = context.Account.WeeklyRewards.PaidFor(past.TableOf(default));
        int gold = Sum(row => row.Gold) - paid.Gold, chip = Sum(row => row.Chip) - paid.Chip;
        return places.Length == 0 || paid != default && gold + chip <= 0
            ? null
            : new(places, Math.Max(0, gold), Math.Max(0, chip));

        int Sum(Func<WeeklyRewardRow, int> whole) =>
            places.Sum(place =>
                WeeklyRewardPayout.Of(whole(context.Content.WeeklyRewards[place.id]), place.rank, past.IsMonth));
    }

    /// <summary>Returns the player's progress, and begins a new day if necessary.</summary>
    static WeeklyRewardProgress Today(RequestContext context)
    {
        var (mine, day) = (Of(context), DateOnly.FromDateTime(context.Now));
        if (mine.Day != day)
        {
            mine.Day = day;
            mine.Heroes = [];
            mine.Best = [];
        }
        return mine;
    }

    /// <summary>
    /// Points that a bot has reached at a given time. Each day brings slightly more or less than the average, and the
    /// current day counts partly.
    /// </summary>
    internal static int Invented(Bots bots, Bots.Bot bot, RankingPeriod period, WeeklyRewardKind kind, DateTime until)
    {
        var dice = new Random(BotChat.HashCode(bot.id * 10 + (int)kind, period.TableOf(default)));
        double a = ADay(bots, bot, kind), days = Math.Max(0, (until - period.Begin).TotalDays), sum = 0;
        for (double left = days; left > 0; left--) sum += a * (0.7 + 0.6 * dice.NextDouble()) * Math.Min(1, left);
        return (int)sum;
    }

    /// <summary>Average points that a bot earns in a day.</summary>
    static double ADay(Bots bots, Bots.Bot bot, WeeklyRewardKind kind)
    {
        var (tier, plays) = (bots.TierOf(bot), bot.plays_a_day);
        return kind switch
        {
            WeeklyRewardKind.WonStages => plays * 0.5,
            WeeklyRewardKind.WinningHeroes => 5 + plays * 0.2,
            WeeklyRewardKind.StagePoints => plays * 0.5 * (70 + 4 * bot.tier),
            WeeklyRewardKind.ChallengeLevels => plays * 0.5 * tier.challenge,
            WeeklyRewardKind.LeaguePoints => plays * 1.2,
            WeeklyRewardKind.DefencePoints => bot.defence_round * 9,
            WeeklyRewardKind.SummonPoints => bot.tier * 60,
            WeeklyRewardKind.SummonParts => plays * 0.1 * Math.Min(3, bot.tier * 0.5),
            WeeklyRewardKind.TombstoneWins => tier.challenge == 0 ? 0 : plays * 0.1 * (tier.challenge + 1),
            _ => 0,
        };
    }
}
