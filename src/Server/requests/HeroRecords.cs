/*
 * Adds up what people of the world and stored marches have done with each hero in each mode, and
 * sends it as columns that share the order of id.
 */
using static Fablemarch.Server.Footsteps;

namespace Fablemarch.Server;

/// <summary>What all players have done with each hero.</summary>
[Answers("Game")]
static class HeroRecords
{
    public static object HeroRecord(Call call)
    {
        int[] id = [.. call.World.Heroes.Keys];
        // One Tally for each mode, found by the mode's numeric value; a new Mode needs the next
        // free number to fit the array.
        var heroes = id.ToDictionary(hero => hero, _ => new Tally[Enum.GetValues<Mode>().Length]);
        foreach (var person in call.World.People.All)
        {
            // Counted up to the day of call.Now. The index of marched is the mode, as in the
            // arrays it is added to.
            var marched = Until(person, DateOnly.FromDateTime(call.Now));
            foreach (int hero in person.lineup)
                for (int mode = 0; mode < marched.Length; mode++) heroes[hero][mode] += marched[mode];
        }
        // A march is counted once for each hero named in it, so sums over heroes exceed the number
        // of battles.
        foreach (var (march, tally) in call.Accounts.Marches.All())
            foreach (int hero in Call.Numbers(march.Heroes, march.Heroes.Split(',').Length)) heroes[hero][(int)march.Mode] += tally;
        // Works through id rather than the dictionary, which keeps battles and wins aligned with
        // the ids.
        long[] Battles(Mode mode) => [.. id.Select(hero => heroes[hero][(int)mode].Battles)];
        long[] Wins(Mode mode) => [.. id.Select(hero => heroes[hero][(int)mode].Wins)];
        return new
        {
            id,
            w = Battles(Mode.World), w_w = Wins(Mode.World),
            l = Battles(Mode.League), l_w = Wins(Mode.League),
            d = Battles(Mode.Defence), d_w = Wins(Mode.Defence),
            s = Battles(Mode.Summon), s_w = Wins(Mode.Summon),
            q = Battles(Mode.Conquest), q_w = Wins(Mode.Conquest),
            p = Battles(Mode.Competition), p_w = Wins(Mode.Competition),
        };
    }
}
