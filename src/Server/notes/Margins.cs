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

    readonly ILookup<string, Written> all = roll.heroes.Concat(roll.lineups).ToLookup(one => Note.KeyOf(one.lineup ?? [one.hero]));

    /// <param name="heroes">See <see cref="Note.About"/>.</param>
    public IEnumerable<Note> About(string heroes, DateTime now) => all[heroes].Select(one => Now(one, now));

    public Note? Find(int seq, DateTime now) => all.SelectMany(some => some).FirstOrDefault(one => one.id == seq) is { } found ? Now(found, now) : null;

    Note Now(Written one, DateTime now)
    {
        long since = (now - opening.AddDays(-one.days_ago).AddMinutes(one.id * Stride % ADay)).Ticks % round.Ticks;
        var age = new TimeSpan(since < 0 ? since + round.Ticks : since);
        double told = Math.Min(1, age / voting);
        var person = world.People.All.First(somebody => somebody.id == one.person);
        var note = new Note(one.id, -one.person, now - age, one.text,
            [.. (one.lineup == null ? [one.hero] : person.lineup).Select(hero => world.People.Hero(person, hero))], Up: (int)(one.good * told),
            Down: (int)(one.bad * told));
        return note.IsFive ? note with { Formation = Rules.FormationNumber.Of(person.formation), Chain = string.Join(',', person.chain) } : note;
    }

    /// <summary>By the names of the file.</summary>
    public sealed record Roll(Written[] heroes, Written[] lineups);

    /// <param name="lineup">In place of a hero, the five that the writer leads himself.</param>
    /// <param name="days_ago">Its place in the round.</param>
    public sealed record Written(int id, int person, int good, int bad, int days_ago, string text, int hero = 0, int[]? lineup = null);
}
