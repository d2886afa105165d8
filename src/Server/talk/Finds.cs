/*
 * Computes a day's finds of the invented players instead of storing them. On seeds its dice from
 * the date and the hour, so the same world, date and zone give the same sayings again, in order of
 * time.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What the invented players find. All languages hear of it.</summary>
static class Finds
{
    const int AnHour = 6, Ball = 4;

    public static IEnumerable<Saying> On(DateOnly date, World world, TimeZoneInfo zone)
    {
        var midnight = Murmur.Midnight(date, zone);
        var things = Worthy(world);
        for (int hour = 0; hour < 24; hour++)
        {
            var awake = world.People.All.Where(one => one.Plays(hour)).ToArray();
            var dice = new Random(Murmur.HashCode(date.DayNumber, hour + 1000));
            for (int i = 0; i < AnHour && awake.Length > 0; i++)
            {
                // The order of the draws is part of the result: one more or one fewer changes the
                // later finds of that hour.
                var who = awake[dice.Next(awake.Length)];
                var find = things[dice.Next(things.Length)];
                // Find i falls into its own sixth of the hour: i = 2 with a draw of 0.5 is 25
                // minutes past. A hero already in the lineup is skipped without a substitute.
                if (find.hero_id == 0 || !who.lineup.Contains(find.hero_id))
                    yield return new(midnight.AddHours(hour + (i + dice.NextDouble()) / AnHour), who.nickname, Saying.Of.Find, Wire.Write(find));
            }
        }
    }

    /// <summary>What the game itself makes news of.</summary>
    public static bool IsWorthy(ItemRow item) => item is { Rank: >= 2, Grade: >= 4 };

    static LootingData[] Worthy(World world) =>
    [
        .. world.Items.Where(one => IsWorthy(one.Value)).Select(one => new LootingData { place = Ball, item_id = one.Key }),
        .. world.ModRanks.Where(one => one.Value == 3).Select(one => new LootingData { place = Ball, mod_id = one.Key }),
        .. world.Skins.Where(one => one.Value.Rank == 2).Select(one => new LootingData { place = Ball, skin_id = one.Key }),
        .. world.Heroes.Select(one => new LootingData { place = Ball, hero_id = one.Key }),
    ];
}
