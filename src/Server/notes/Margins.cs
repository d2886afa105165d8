namespace Fablemarch.Server;

/// <summary>
/// What the invented players have written. Each note comes again every 90 days and gathers its votes in the first two weeks, so that there
/// is always something new; computed from the day, so nothing has to be kept.
/// </summary>
sealed class Margins(World world, Margins.Roll roll)
{
    const int ADay = 1440, Stride = 97;

    static readonly DateTime opening = new(2026, 1, 1, 0, 0, 0, DateTimeKind.Utc);
    static readonly TimeSpan round = TimeSpan.FromDays(90), voting = TimeSpan.FromDays(14);

    public IEnumerable<Note> About(int hero, DateTime now) => roll.heroes.Where(one => one.hero == hero).Select(one => Now(one, now));

    public Note? Find(int seq, DateTime now) => Array.Find(roll.heroes, one => one.id == seq) is { } found ? Now(found, now) : null;

    Note Now(Written one, DateTime now)
    {
        long since = (now - opening.AddDays(-one.days_ago).AddMinutes(one.id * Stride % ADay)).Ticks % round.Ticks;
        var age = new TimeSpan(since < 0 ? since + round.Ticks : since);
        double told = Math.Min(1, age / voting);
        var person = world.People.All.First(somebody => somebody.id == one.person);
        return new(one.id, -one.person, now - age, one.text, [world.People.Hero(person, one.hero)], (int)(one.good * told), (int)(one.bad * told));
    }

    /// <summary>By the names of the file.</summary>
    public sealed record Roll(Written[] heroes);

    /// <param name="days_ago">Its place in the round.</param>
    public sealed record Written(int id, int hero, int person, int good, int bad, int days_ago, string text);
}
