/*
 * Raises the stored progress of the account's world missions after battles and other actions. Both
 * public Count methods only supply a function that says how much a mission of a given type and
 * value gains; the private Count applies it to each entry in Today.WorldMissions and caps the
 * result. All then reads the same entries for the reply.
 */
using System.Globalization;
using Fablemarch.Rules;
using static Fablemarch.Rules.WorldMissionKind;

namespace Fablemarch.Server;

/// <summary>Counts progress in the weekly missions that the guides on the world map give.</summary>
static class WorldMissionCounters
{
    public static void Count(RequestContext context, FinishedBattle battle)
    {
        // A lost battle leaves no heroes, so it adds no newcomers and no progress by hero traits,
        // but fallen enemies still count.
        var (today, heroes) = (context.Account.Today, battle.IsWon ? battle.Heroes : []);
        // Add returns true only for heroes not yet in the set, and also stores them. It must
        // therefore run once per battle, before the missions are visited.
        int newcomers = heroes.Count(today.HeroesOfWeek.Add);
        Count(context, CountFor);

        int CountFor(int type, string value)
        {
            // The value lists enemy IDs separated by semicolons: with "12;15", fallen enemies 12,
            // 15 and 20 add 2.
            if (type == UnitKill) return battle.FallenEnemies.Count(id => value.Split(';').Contains(Text(id)));
            if (type == BattleConcept) return CountOf(Enum.Parse<WorldMissionCounter>(value), battle, newcomers);
            // Adds at most 1 per battle, however many heroes match.
            return heroes.Any(id => Text(Value(context.Content.Heroes[id], type)) == value) ? 1 : 0;
        }
    }

    /// <param name="newcomers">Number of heroes who have won for the first time this week.</param>
    static int CountOf(WorldMissionCounter counter, FinishedBattle battle, int newcomers) => counter switch
    {
        WorldMissionCounter.LEAGUE_WIN => battle is { IsWon: true, Kind: CurrentBattle.Kind.League } ? 1 : 0,
        WorldMissionCounter.DEFENCE_ROUND => battle.Rounds,
        WorldMissionCounter.SUMMON_PART => battle.Parts,
        WorldMissionCounter.CHALLENGE_WIN => battle is { IsWon: true, Level: > 0 } ? 1 : 0,
        WorldMissionCounter.HEROES_PLAYED => newcomers,
        WorldMissionCounter.EXPLORATION_END => 0,
    };

    /// <summary>Counts an action that isn't a battle.</summary>
    public static void Count(RequestContext context, WorldMissionCounter done) =>
        Count(context, (type, value) => type == BattleConcept && value == $"{done}" ? 1 : 0);

    /// <summary>Adds all six missions to the reply, including unchanged ones.</summary>
    internal static object All(RequestContext context)
    {
        var all = context.Account.Today.WorldMissions;
        return new { w_w_m_1 = all[0], w_w_m_2 = all[1], w_w_m_3 = all[2], w_w_m_4 = all[3], w_w_m_5 = all[4],
            w_w_m_6 = all[5] };
    }

    static void Count(RequestContext context, Func<int, string, int> times)
    {
        // Entries whose ID is not in the content stay unchanged. With a goal of 10, progress 9 and
        // 3 more gives 10.
        foreach (var kept in context.Account.Today.WorldMissions)
            if (context.Content.Goals.world_missions.FirstOrDefault(one => one.id == kept.i) is { } mission)
                kept.c = Math.Min(mission.count, kept.c + times(mission.type, mission.type_value));
    }

    /// <summary>
    /// Types not named here are compared by Pattern.
    /// </summary>
    static int Value(HeroRow hero, int type) => type switch
    {
        HeroLineupFeature => hero.Feature,
        HeroLineupSex => hero.Sex,
        HeroLineupRace => hero.Race,
        _ => hero.Pattern,
    };

    static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);
}
