using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Who waits at the Quiet Stones: other marches every day, and the same for everybody.</summary>
static class QuietStones
{
    public const int Grades = 10, Levels = 3;

    const int Stones = 5, Near = 10, Weakest = 20, ByGrade = 8, ByLevel = 6, Strongest = 99;

    /// <summary>There the ground has one place only.</summary>
    const int NoRoom = 14;

    public static TombstoneUser[] Of(Call call, DateOnly day, int grade, int level)
    {
        int rank = Math.Min(Strongest, Weakest + ByGrade * grade + ByLevel * level);
        var dice = new Random(Murmur.HashCode(day.DayNumber, grade * Levels + level));
        People.Person[] near = [.. call.World.People.All.OrderBy(person => Math.Abs(person.rank - rank)).ThenBy(person => person.id).Take(Near)];
        int[] tales = [.. call.World.Stages.Keys.Where(id => id != NoRoom)];
        dice.Shuffle(near);
        return [.. near.Take(Stones).Select(person => March(call, person, rank, tales[dice.Next(tales.Length)]))];
    }

    /// <summary>What they carried then is what they carry now; how strong they were, the stone says.</summary>
    static TombstoneUser March(Call call, People.Person person, int rank, int tale)
    {
        var people = call.World.People;
        HeroInfo[] five = [.. person.lineup.Select(hero => people.Hero(person, hero))];
        foreach (var hero in five) (hero.r, hero.t) = (rank, rank - 2);
        return new()
        {
            nickname = person.nickname, clan_name = Companies.Of(call, -person.id)?.Name ?? "", stage_id = tale,
            formation = string.Join(',', person.formation), chain_attack = string.Join(',', person.chain), hero_info = five,
        };
    }
}
