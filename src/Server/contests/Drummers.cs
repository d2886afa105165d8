using System.Globalization;

namespace Fablemarch.Server;

/// <summary>Who leads a contest is proud of it, and everybody hears so: an invented player once a day, a player when he gets there.</summary>
static class Drummers
{
    /// <summary>By the clock of the machine.</summary>
    const double AtNoon = 12.4;

    public static IEnumerable<Saying> On(DateOnly date, World world, TimeZoneInfo zone)
    {
        var noon = Murmur.Midnight(date, zone).AddHours(AtNoon);
        var contest = (Contest)(1 + date.DayNumber % world.Contests.Count);
        var best = world.People.All.MaxBy(one => Contests.Invented(world.People, one, Period.At(noon, isMonth: false), contest, noon))!;
        yield return News(noon, best.nickname, contest);
    }

    /// <summary>A player may have more than he.</summary>
    public static bool IsTrue(Call call, Saying one)
    {
        if (one.Kind != Saying.Of.WeekReward) return true;
        var (people, period, contest) = (call.World.People, Period.At(one.Time, isMonth: false), (Contest)int.Parse(one.Body, CultureInfo.InvariantCulture));
        int points = Contests.Invented(people, people.All.First(person => person.nickname == one.Nickname), period, contest, one.Time);
        return call.Accounts.Ranking(period.TableOf(contest)).TrueForAll(player => player.Points <= points);
    }

    /// <param name="before">What he had until now.</param>
    public static void Hail(Call call, Contest contest, int before, int points)
    {
        int best = Contests.Table(call, Period.At(call.Now, isMonth: false), contest).Where(one => one.Nickname != call.Account.Nickname)
            .Select(one => one.Points).FirstOrDefault();
        if (before <= best && points > best) Talk.Tell(call, News(call.Now, call.Account.Nickname, contest));
    }

    static Saying News(DateTime time, string nickname, Contest contest) =>
        new(time, nickname, Saying.Of.WeekReward, ((int)contest).ToString(CultureInfo.InvariantCulture));
}
