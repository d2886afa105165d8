using System.Globalization;

namespace Fablemarch.Server;

/// <summary>Counts what the guides ask for each week.</summary>
static class Weekly
{
    const int Feature = 1, Sex = 2, Race = 3, Kill = 4, Deed = 5, Pattern = 6;

    /// <summary>A battle on the world map is over.</summary>
    public static void Count(Account account, World world, OpenBattle battle, BattleLog log)
    {
        int[] heroes = [.. log.Heroes];
        int newcomers = log.IsWon ? heroes.Count(id => !account.Today.HeroesOfWeek.Contains(id)) : 0;
        if (log.IsWon) account.Today.HeroesOfWeek.UnionWith(heroes);
        bool isAgain = world.Stages[battle.Place].LevelOf(battle.Step) > 0;
        foreach (var kept in account.Today.WorldMissions)
            if (world.Goals.world_missions.FirstOrDefault(one => one.id == kept.i) is { } mission) kept.c = Math.Min(mission.count, kept.c + Times(mission));

        int Times(Goals.WorldMission mission) => mission.type switch
        {
            Kill => log.Beaten.Count(id => mission.type_value.Split(';').Contains(Text(id))),
            Deed when mission.type_value == "HEROES_PLAYED" => newcomers,
            Deed when mission.type_value == "CHALLENGE_WIN" => log.IsWon && isAgain ? 1 : 0,
            Feature or Sex or Race or Pattern => log.IsWon && heroes.Any(id => Text(Value(world.Heroes[id], mission.type)) == mission.type_value) ? 1 : 0,
            _ => 0,
        };
    }

    /// <summary>Something else was done that a guide may have asked for.</summary>
    public static void Count(Account account, World world, string deed)
    {
        foreach (var kept in account.Today.WorldMissions)
            if (world.Goals.world_missions.FirstOrDefault(one => one.id == kept.i) is { type: Deed } mission && mission.type_value == deed) kept.c = Math.Min(mission.count, kept.c + 1);
    }

    static int Value(HeroRow hero, int type) => type switch { Feature => hero.Feature, Sex => hero.Sex, Race => hero.Race, _ => hero.Pattern };

    static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);
}
