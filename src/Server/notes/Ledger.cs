using Fablemarch.Rules;
using static Fablemarch.Server.Footsteps;

namespace Fablemarch.Server;

/// <summary>Who marches where, and who wins there: the same battles as the records of heroes tell of, parted
/// by where they were fought. Players are among the invented ones.</summary>
static class Ledger
{
    /// <summary>Of the tales that somebody has reached he tells the newest most.</summary>
    const int NewestTales = 3;

    const int Band = 10, Ranks = 6, Tiers = 10;

    /// <summary>Battles, before anybody speaks of it.</summary>
    public const int Fewest = 10;

    public sealed record Row(int[] Heroes, int Votes, int Use, int Win, string Chain);

    /// <summary>Those with enough battles, in no order.</summary>
    /// <param name="groups">For whom the battles of a five count: each of his heroes, or all of them.</param>
    public static IEnumerable<Row> Of(Call call, Mode mode, int v1, int v2, Func<int[], IEnumerable<int[]>> groups)
    {
        var fought = call.World.People.All.Select(person =>
            (Five: person.lineup, Chain: string.Join(',', person.chain), Tally: In(call.World, person, DateOnly.FromDateTime(call.Now), mode, v1, v2)))
            .Concat(from one in call.Accounts.Marches.All()
                where (one.March.Mode, one.March.Place) == (mode, v1) && (one.March.Step == v2 || !HasSteps(mode))
                select (Five: Heroes(one.March.Heroes), one.March.Chain, one.Tally))
            .Where(one => one.Tally.Battles > 0).ToList();
        long all = fought.Sum(one => one.Tally.Battles);
        return from one in fought
               from heroes in groups(one.Five)
               group one by Note.KeyOf(heroes) into same
               let sum = same.Aggregate(default(Tally), (tally, one) => tally + one.Tally)
               where sum.Battles >= Fewest
               select new Row(Heroes(same.Key), NotePages.Votes(call, same.Key), Percent(sum.Battles, all), Percent(sum.Wins, sum.Battles),
                   same.MaxBy(one => one.Tally.Wins).Chain);
    }

    /// <summary>Whatever a player fights is written down where it was fought.</summary>
    public static void Count(Call call, Fought one)
    {
        if (one.Kind is OpenBattle.Kind.Friendly or OpenBattle.Kind.Tombstone || one.Heroes.Length == 0) return;
        var mode = one.Kind == OpenBattle.Kind.March ? Mode.Conquest : (Mode)one.Kind;
        int place = mode switch { Mode.League => Grades.OfPoints(GreenSeason.Points(call.Account)), Mode.Defence => BandOf(one.Step), _ => one.Place };
        var (_, _, chain) = call.Account.Lineups[(int)mode + 1].InUse();
        call.Accounts.Marches.Add(DateOnly.FromDateTime(call.Now),
            new(mode, place, mode == Mode.World ? one.Level : mode == Mode.Summon ? one.Step : 0, Note.KeyOf(one.Heroes), chain), one.IsWon);
    }

    /// <summary>Elsewhere the second number only says how far the first one reaches.</summary>
    static bool HasSteps(Mode mode) => mode is Mode.World or Mode.Summon;

    static int BandOf(int round) => Math.Max(0, round - 1) / Band * Band + 1;

    static int[] Heroes(string key) => Call.Numbers(key, key.Split(',').Length);

    /// <summary>What he fought there in the last days.</summary>
    internal static Tally In(World world, People.Person person, DateOnly today, Mode mode, int v1, int v2)
    {
        int rank = person.tier * Ranks / Tiers;
        return mode switch
        {
            Mode.World => Part(Whole(), world, person, v1, v2),
            Mode.League => Grades.OfPoints(person.wp) == v1 ? Whole() : default,
            Mode.Defence => BandOf(person.defence_round) == v1 ? Whole() : default,
            Mode.Summon => rank + 1 != v2 ? default : Enumerable.Range(1, Days).Select(back => today.AddDays(-back)).Where(day => ColossalOf(world, day) == v1)
                .Aggregate(default(Tally), (sum, day) => sum + Footsteps.Of(person, day)[(int)mode]),
            _ => rank == v1 ? Whole() : default,
        };

        Tally Whole() => Until(person, today)[(int)mode];
    }

    /// <summary>On a day without a colossal of its own one follows the other.</summary>
    static int ColossalOf(World world, DateOnly day) => world.Drumrock.Colossals.Values.FirstOrDefault(one => one.Day == (int)day.DayOfWeek)?.Id
        ?? world.Drumrock.Colossals.Keys.Order().ElementAt(day.DayNumber / 7 % world.Drumrock.Colossals.Count);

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
