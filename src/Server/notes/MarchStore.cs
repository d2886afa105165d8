using Microsoft.Data.Sqlite;
using static Fablemarch.Server.Footsteps;

namespace Fablemarch.Server;

/// <summary>The marches of all players, day by day: what they add to those of the invented ones. Nobody can tell whose they were.</summary>
/// <param name="changed">There is something new to be kept.</param>
sealed class MarchStore(SqliteConnection file, Action changed)
{
    /// <param name="Heroes">As <see cref="Note.KeyOf"/> names them.</param>
    /// <param name="Place">What the book parts a mode by; <paramref name="Step"/> does so once more.</param>
    public readonly record struct March(Mode Mode, int Place, int Step, string Heroes, string Chain);

    public void Add(DateOnly today, March march, bool isWon)
    {
        file.Run("DELETE FROM march WHERE day < $old", ("old", today.DayNumber - Days));
        file.Run("""
            INSERT INTO march VALUES ($day, $mode, $place, $step, $heroes, $chain, 1, $won)
            ON CONFLICT DO UPDATE SET battles = battles + 1, wins = wins + $won, chain = $chain
            """, ("day", today.DayNumber), ("mode", (int)march.Mode), ("place", march.Place), ("step", march.Step), ("heroes", march.Heroes),
            ("chain", march.Chain), ("won", isWon ? 1 : 0));
        changed();
    }

    /// <summary>Those of the last days, today's with them.</summary>
    public List<(March March, Tally Tally)> All()
    {
        using var command = file.Command("SELECT mode, place, step, heroes, MAX(chain), SUM(battles), SUM(wins) FROM march GROUP BY mode, place, step, heroes");
        return command.Rows(static row => (new March((Mode)row.GetInt32(0), row.GetInt32(1), row.GetInt32(2), row.GetString(3), row.GetString(4)),
            new Tally(row.GetInt64(5), row.GetInt64(6))));
    }
}
