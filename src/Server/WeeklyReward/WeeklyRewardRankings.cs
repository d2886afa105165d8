using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Weekly and monthly rankings. Every battle counts for both. The first request after the end of a period calculates
/// the rewards.
/// </summary>
static class WeeklyRewardRankings
{
    /// <summary>Points of a battle that give one point in the weekly and monthly rankings.</summary>
    public const int PointsPerRankedPoint = 1000;

    /// <summary>How many weeks or months back the server looks for old points to delete.</summary>
    const int PeriodsToCleanUp = 60;

    /// <summary>
    /// Number of weeks, and of months, of which a player's points are kept at most, even if the clock may be wrong.
    /// </summary>
    const int MostPeriods = 20;

    /// <summary>
    /// The player's state, with the rewards of weeks and months that have ended since the last request.
    /// </summary>
    public static WeeklyRewardProgress GetProgress(RequestContext context)
    {
        var progress = context.Account.WeeklyRewards;
        RankingPeriod week = RankingPeriod.At(context.Now, isMonth: false),
            month = RankingPeriod.At(context.Now, isMonth: true);
        if (progress.Week != week.Number)
        {
            progress.Weekly = EndPeriod(progress.Week, week);
            progress.Week = week.Number;
        }
        if (progress.Month != month.Number)
        {
            progress.Monthly = EndPeriod(progress.Month, month);
            progress.Month = month.Number;
        }
        return progress;

        WeeklyRewardProgress.Prize? EndPeriod(int last, RankingPeriod now)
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
        var progress = GetProgress(context);
        var prize = isMonth ? progress.Monthly : progress.Weekly;
        if (isMonth) progress.Monthly = null;
        else progress.Weekly = null;
        if (prize == null) return null;
        int past = RankingPeriod.At(context.Now, isMonth).Last.TableOf(default);
        var (gold, chip) = progress.PaidFor(past);
        progress.Paid[past] = [gold + prize.Gold, chip + prize.Chip];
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
        GetProgress(context);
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
        int ranked = points / PointsPerRankedPoint;
        if (ranked <= before) return;
        today.Best[kind] = ranked;
        Add(context, kind, ranked - before);
    }

    /// <summary>Counts a battle. League points are added by <see cref="LeagueSeason.Count"/>.</summary>
    public static void Count(RequestContext context, FinishedBattle battle)
    {
        Add(context, WeeklyRewardKind.SummonParts, battle.Parts);
        if (battle.Kind == CurrentBattle.Kind.Summon) AddBest(context, WeeklyRewardKind.SummonPoints, battle.Points);
        if (!battle.IsWon) return;
        Add(context, WeeklyRewardKind.WinningHeroes, battle.Heroes.Count(Today(context).Heroes.Add));
        if (battle.Kind == CurrentBattle.Kind.Defence) AddBest(context, WeeklyRewardKind.DefencePoints, battle.Points);
        if (battle.Kind == CurrentBattle.Kind.Tombstone)
            Add(context, WeeklyRewardKind.TombstoneWins, battle.Battle.Grade + 1);
        if (battle.Kind != CurrentBattle.Kind.World) return;
        Add(context, WeeklyRewardKind.WonStages, 1);
        Add(context, WeeklyRewardKind.StagePoints, battle.Points / PointsPerRankedPoint);
        Add(context, WeeklyRewardKind.ChallengeLevels, battle.Level);
    }

    /// <summary>The ranking of players and bots, best first.</summary>
    public static Ranking Table(RequestContext context, RankingPeriod period, WeeklyRewardKind kind)
    {
        var until = context.Now < period.Next.Begin ? context.Now : period.Next.Begin;
        return LeagueRanking.MergeWithPlayers(context, period.TableOf(kind),
            BotWeeklyPoints.GetPlaces(context.Content, period, kind, until, context.Time.LocalTimeZone));
    }

    /// <summary>The player's places in all rankings in which they have points.</summary>
    public static RewardData[] PlacesOf(RequestContext context, RankingPeriod period)
    {
        var account = context.Account;
        var places = new List<RewardData>();
        foreach (int id in context.Content.WeeklyRewards.Keys)
        {
            var kind = (WeeklyRewardKind)id;
            int points = account.Points.GetValueOrDefault(period.TableOf(kind));
            if (points <= 0) continue;
            int rank = Table(context, period, kind).RankOf(points);
            places.Add(new() { id = id, rank = rank });
        }
        return [.. places];
    }

    static WeeklyRewardProgress.Prize? PrizeOf(RequestContext context, RankingPeriod past)
    {
        var places = PlacesOf(context, past);
        // Part of the reward was already paid if a clock that ran ahead ended the period too soon.
        var paid = context.Account.WeeklyRewards.PaidFor(past.TableOf(default));
        int gold = Sum(row => row.Gold) - paid.Gold, chip = Sum(row => row.Chip) - paid.Chip;
        bool isPaid = paid != default && gold + chip <= 0;
        return places.Length == 0 || isPaid ? null : new(places, Math.Max(0, gold), Math.Max(0, chip));

        int Sum(Func<WeeklyRewardRow, int> whole) =>
            places.Sum(place =>
                WeeklyRewardPayout.Of(whole(context.Content.WeeklyRewards[place.id]), place.rank, past.IsMonth));
    }

    /// <summary>Returns the player's progress, and begins a new day if necessary.</summary>
    static WeeklyRewardProgress Today(RequestContext context)
    {
        var (progress, day) = (GetProgress(context), DateOnly.FromDateTime(context.Now));
        if (progress.Day != day)
        {
            progress.Day = day;
            progress.Heroes = [];
            progress.Best = [];
        }
        return progress;
    }
}
