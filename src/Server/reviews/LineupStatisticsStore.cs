using Microsoft.Data.Sqlite;
using static Fablemarch.Server.BotBattleStatistics;

namespace Fablemarch.Server;

/// <summary>The marches of all players, day by day: what they add to those of the invented ones. Nobody can tell whose they were.</summary>
/// <param name="changed">There is something new to be kept.</param>
sealed class LineupStatisticsStore(SqliteConnection file, Action changed)
{
    /// <param name="Heroes">As <see cref="StoredReview.KeyOf"/> names them.</param>
    /// <param name="Place">What the book parts a mode by; <paramref name="Step"/> does so once more.</param>
    public readonly record struct LineupUse(Mode Mode, int Place, int Step, string Heroes, string Chain);

    public void Add(DateOnly today, LineupUse use, bool isWon)
    {
        file.Run("DELETE FROM march WHERE day < $old", ("old", today.DayNumber - Days));
        file.Run("""
            INSERT INTO march VALUES ($day, $mode, $place, $step, $heroes, $chain, 1, $won)
            ON CONFLICT DO UPDATE SET battles = battles + 1, wins = wins + $won, chain = $chain
            """, ("day", today.DayNumber), ("mode", (int)use.Mode), ("place", use.Place), ("step", use.Step), ("heroes", use.Heroes),
            ("chain", use.Chain), ("won", isWon ? 1 : 0));
        changed();
    }

    /// <summary>Those of the last days, today's with them.</summary>
    public List<(LineupUse March, BattleCounts Tally)> All()
    {
        using var command = file.Command("SELECT mode, place, step, heroes, MAX(chain), SUM(battles), SUM(wins) FROM march GROUP BY mode, place, step, heroes");
        return command.Rows(static row => (new LineupUse((Mode)row.GetInt32(0), row.GetInt32(1), row.GetInt32(2), row.GetString(3), row.GetString(4)),
            new BattleCounts(row.GetInt64(5), row.GetInt64(6))));
    }
}
