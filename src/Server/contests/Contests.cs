using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Nine tables a week and a month. What a battle brings is added to both; the first request after their end counts them.</summary>
static class Contests
{
    const int Thousand = 1000;

    /// <summary>So many weeks or months back whatever was left is cleared away.</summary>
    const int Longest = 60;

    /// <summary>Who stands where, with all that has happened until then.</summary>
    public static Contestant Of(Call call)
    {
        var mine = call.Account.Contests;
        Period week = Period.At(call.Now, isMonth: false), month = Period.At(call.Now, isMonth: true);
        if (mine.Week != week.Number) (mine.Weekly, mine.Week) = (Turn(mine.Week, week), week.Number);
        if (mine.Month != month.Number) (mine.Monthly, mine.Month) = (Turn(mine.Month, month), month.Number);
        return mine;

        Contestant.Prize? Turn(int last, Period now)
        {
            if (last == now.Last.Number) Forget(call.Account, now); // Else the clock may be wrong: nothing old goes on the word of one start.
            return PrizeOf(call, now.Last);
        }
    }

    /// <summary>Hands out what waits for him.</summary>
    public static Contestant.Prize? Take(Call call, bool isMonth)
    {
        var mine = Of(call);
        var prize = isMonth ? mine.Monthly : mine.Weekly;
        if (isMonth) mine.Monthly = null;
        else mine.Weekly = null;
        if (prize == null) return null;
        int past = Period.At(call.Now, isMonth).Last.TableOf(default);
        var (gold, chip) = mine.PaidFor(past);
        mine.Paid[past] = [gold + prize.Gold, chip + prize.Chip];
        return prize;
    }

    static void Forget(Account account, Period now)
    {
        for (int ago = 2; ago < Longest; ago++)
        {
            var past = now with { Number = now.Number - ago };
            foreach (int table in account.Points.Keys.Where(past.Has).ToList()) account.Points.Remove(table);
            account.Contests.Paid.Remove(past.TableOf(default));
        }
    }

    public static void Add(Call call, Contest contest, int points)
    {
        Of(call);
        if (points <= 0) return;
        foreach (bool isMonth in (ReadOnlySpan<bool>)[false, true])
        {
            int table = Period.At(call.Now, isMonth).TableOf(contest), before = call.Account.Points.GetValueOrDefault(table);
            call.Account.Points[table] = before + points;
            if (!isMonth) Drummers.Hail(call, contest, before, before + points);
        }
    }

    /// <summary>Of each day only the best counts.</summary>
    static void AddBest(Call call, Contest contest, int points)
    {
        var today = Today(call);
        int before = today.Best.GetValueOrDefault(contest);
        if (points / Thousand <= before) return;
        today.Best[contest] = points / Thousand;
        Add(call, contest, points / Thousand - before);
    }

    /// <summary>Whatever a battle brings to each contest. Points on the Green come with the table there.</summary>
    public static void Count(Call call, Fought one)
    {
        Add(call, Contest.Parts, one.Parts);
        if (one.Kind == OpenBattle.Kind.Summon) AddBest(call, Contest.Giants, one.Points);
        if (!one.IsWon) return;
        Add(call, Contest.Guests, one.Heroes.Count(Today(call).Heroes.Add));
        if (one.Kind == OpenBattle.Kind.Defence) AddBest(call, Contest.Candles, one.Points);
        if (one.Kind == OpenBattle.Kind.Tombstone) Add(call, Contest.Stones, one.Place + 1);
        if (one.Kind != OpenBattle.Kind.World) return;
        Add(call, Contest.Feet, 1);
        Add(call, Contest.Tales, one.Points / Thousand);
        Add(call, Contest.Again, one.Level);
    }

    /// <summary>The best first.</summary>
    public static List<GreenTable.Place> Table(Call call, Period period, Contest contest)
    {
        var until = call.Now < period.Next.Begin ? call.Now : period.Next.Begin;
        return GreenTable.Ranked(call, period.TableOf(contest),
            call.World.People.All.Select(one => new GreenTable.Place(one.nickname, Invented(call.World.People, one, period, contest, until))));
    }

    /// <summary>Where he stands in all tables in which he has points.</summary>
    public static RewardData[] PlacesOf(Call call, Period period) =>
    [
        .. from id in call.World.Contests.Keys
           let points = call.Account.Points.GetValueOrDefault(period.TableOf((Contest)id))
           where points > 0
           select new RewardData { id = id, rank = GreenTable.RankOf(Table(call, period, (Contest)id), call.Account.Nickname, points) },
    ];

    static Contestant.Prize? PrizeOf(Call call, Period past)
    {
        var places = PlacesOf(call, past);
        var paid = call.Account.Contests.PaidFor(past.TableOf(default)); // A clock ahead may have counted it too soon.
        int gold = Sum(row => row.Gold) - paid.Gold, chip = Sum(row => row.Chip) - paid.Chip;
        return places.Length == 0 || paid != default && gold + chip <= 0 ? null : new(places, Math.Max(0, gold), Math.Max(0, chip));

        int Sum(Func<ContestRow, int> whole) => places.Sum(place => ContestPay.Of(whole(call.World.Contests[place.id]), place.rank, past.IsMonth));
    }

    static Contestant Today(Call call)
    {
        var (mine, day) = (Of(call), DateOnly.FromDateTime(call.Now));
        if (mine.Day != day) (mine.Day, mine.Heroes, mine.Best) = (day, [], []);
        return mine;
    }

    /// <summary>Day by day, each a little better or worse than he is; of the last one only what has passed.</summary>
    internal static int Invented(People people, People.Person person, Period period, Contest contest, DateTime until)
    {
        var dice = new Random(Murmur.HashCode(person.id * 10 + (int)contest, period.TableOf(default)));
        double a = ADay(people, person, contest), days = Math.Max(0, (until - period.Begin).TotalDays), sum = 0;
        for (double left = days; left > 0; left--) sum += a * (0.7 + 0.6 * dice.NextDouble()) * Math.Min(1, left);
        return (int)sum;
    }

    /// <summary>What a day brings somebody who is so far.</summary>
    static double ADay(People people, People.Person person, Contest contest)
    {
        var (tier, plays) = (people.TierOf(person), person.plays_a_day);
        return contest switch
        {
            Contest.Feet => plays * 0.5,
            Contest.Guests => 5 + plays * 0.2,
            Contest.Tales => plays * 0.5 * (70 + 4 * person.tier),
            Contest.Again => plays * 0.5 * tier.challenge,
            Contest.Green => plays * 1.2,
            Contest.Candles => person.defence_round * 9,
            Contest.Giants => person.tier * 60,
            Contest.Parts => plays * 0.1 * Math.Min(3, person.tier * 0.5),
            Contest.Stones => tier.challenge == 0 ? 0 : plays * 0.1 * (tier.challenge + 1),
            _ => 0,
        };
    }
}
