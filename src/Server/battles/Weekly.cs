/*
 * Moves the week's missions forward. Both public Count methods only supply a rule for how many
 * times something was done; the private Count applies it to each mission kept in Today, and All
 * reports the state to the game.
 */
using System.Globalization;
using Fablemarch.Rules;
using static Fablemarch.Rules.FavourKind;

namespace Fablemarch.Server;

/// <summary>Counts what the guides ask for each week.</summary>
static class Weekly
{
    public static void Count(Call call, Fought one)
    {
        // A defeat leaves heroes empty, so missions about heroes need a victory, while kills count
        // either way.
        var (today, heroes) = (call.Account.Today, one.IsWon ? one.Heroes : []);
        // Add is true only for heroes new this week, and it stores them. It must run once, before
        // the missions are walked: run again, it would find nobody new.
        int newcomers = heroes.Count(today.HeroesOfWeek.Add);
        Count(call, (type, value) => type switch
        {
            UnitKill => one.Beaten.Count(id => value.Split(';').Contains(Text(id))),
            BattleConcept => Enum.Parse<Favour>(value) switch
            {
                Favour.LEAGUE_WIN => one is { IsWon: true, Kind: OpenBattle.Kind.League } ? 1 : 0,
                Favour.DEFENCE_ROUND => one.Rounds,
                Favour.SUMMON_PART => one.Parts,
                Favour.CHALLENGE_WIN => one is { IsWon: true, Level: > 0 } ? 1 : 0,
                Favour.HEROES_PLAYED => newcomers,
                Favour.EXPLORATION_END => 0,
            },
            _ => heroes.Any(id => Text(Value(call.World.Heroes[id], type)) == value) ? 1 : 0,
        });
    }

    /// <summary>Something else than a battle.</summary>
    public static void Count(Call call, Favour done) => Count(call, (type, value) => type == BattleConcept && value == $"{done}" ? 1 : 0);

    /// <summary>These tell of all six, changed or not.</summary>
    [AddsTo("TimeUpdate")]
    [AddsTo("StageEnd")]
    [AddsTo("StageReward")]
    static object All(Call call)
    {
        // The list must hold at least six missions, or the indexing throws.
        var all = call.Account.Today.WorldMissions;
        return new { w_w_m_1 = all[0], w_w_m_2 = all[1], w_w_m_3 = all[2], w_w_m_4 = all[3], w_w_m_5 = all[4], w_w_m_6 = all[5] };
    }

    static void Count(Call call, Func<int, string, int> times)
    {
        // Missions missing from Goals are skipped. Progress stops at the goal: 28 of 30 plus 5
        // gives 30.
        foreach (var kept in call.Account.Today.WorldMissions)
            if (call.World.Goals.world_missions.FirstOrDefault(one => one.id == kept.i) is { } mission)
                kept.c = Math.Min(mission.count, kept.c + times(mission.type, mission.type_value));
    }

    /// <summary>
    /// Any type not named here is compared by Pattern, so a new hero type needs its own arm.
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
