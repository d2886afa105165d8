using Fablemarch.Rules;
using static Fablemarch.Server.Footsteps;

namespace Fablemarch.Server;

/// <summary>Who marches where, and who wins there: the same battles as the records of heroes tell of, parted by where they were fought.</summary>
static class Ledger
{
    /// <summary>Of the tales that somebody has reached he tells the newest most.</summary>
    const int NewestTales = 3;

    const int Band = 10, Ranks = 6, Tiers = 10, Fewest = 10;

    public sealed record Row(int[] Heroes, int Votes, int Use, int Win, string Chain);

    /// <summary>Those with enough battles, in no order.</summary>
    /// <param name="groups">For whom somebody's battles count: each of his heroes, or all five.</param>
    public static IEnumerable<Row> Of(Call call, Mode mode, int v1, int v2, Func<People.Person, IEnumerable<int[]>> groups)
    {
        var fought = call.World.People.All.Select(person => (Person: person, Tally: In(call.World, person, DateOnly.FromDateTime(call.Now), mode, v1, v2))).Where(one => one.Tally.Battles > 0).ToList();
        long all = fought.Sum(one => one.Tally.Battles);
        return from one in fought
               from heroes in groups(one.Person)
               group one by Note.KeyOf(heroes) into same
               let sum = same.Aggregate(default(Tally), (tally, one) => tally + one.Tally)
               where sum.Battles >= Fewest
               let most = same.MaxBy(one => one.Tally.Wins).Person
               select new Row(Call.Numbers(same.Key, same.Key.Split(',').Length), NotePages.Votes(call, same.Key), Percent(sum.Battles, all), Percent(sum.Wins, sum.Battles), string.Join(',', most.chain));
    }

    /// <summary>What he fought there in the last days.</summary>
    internal static Tally In(World world, People.Person person, DateOnly today, Mode mode, int v1, int v2)
    {
        int rank = person.tier * Ranks / Tiers;
        return mode switch
        {
            Mode.World => Part(Whole(), world, person, v1, v2),
            Mode.League => Grades.OfPoints(person.wp) == v1 ? Whole() : default,
            Mode.Defence => Math.Max(0, person.defence_round - 1) / Band * Band + 1 == v1 ? Whole() : default,
            Mode.Summon => rank + 1 != v2 ? default : Enumerable.Range(1, Days).Select(back => today.AddDays(-back)).Where(day => ColossalOf(world, day) == v1)
                .Aggregate(default(Tally), (sum, day) => sum + Footsteps.Of(person, day)[(int)mode]),
            _ => rank == v1 ? Whole() : default,
        };

        Tally Whole() => Until(person, today)[(int)mode];
    }

    /// <summary>On a day without a colossal of its own one follows the other.</summary>
    static int ColossalOf(World world, DateOnly day) => world.Drumrock.Colossals.Values.FirstOrDefault(one => one.Day == (int)day.DayOfWeek)?.Id ?? world.Drumrock.Colossals.Keys.Order().ElementAt(day.DayNumber / 7 % world.Drumrock.Colossals.Count);

    /// <summary>Parts that add up to the whole again.</summary>
    static Tally Part(Tally whole, World world, People.Person person, int tale, int level)
    {
        var (told, challenge) = (world.People.TierOf(person).stage, world.People.TierOf(person).challenge);
        int first = Math.Max(1, told - NewestTales + 1), parts = (told - first + 1) * (challenge + 1), part = (tale - first) * (challenge + 1) + level;
        if (tale < first || tale > told || level < 0 || level > challenge) return default;
        long from = whole.Battles * part / parts, to = whole.Battles * (part + 1) / parts;
        return new(to - from, Wins(to) - Wins(from));

        long Wins(long battles) => whole.Battles == 0 ? 0 : whole.Wins * battles / whole.Battles;
    }

    static int Percent(long part, long all) => (int)Math.Round(100.0 * part / all);
}
