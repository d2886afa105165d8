using Microsoft.Data.Sqlite;
using static Fablemarch.Server.BotBattleStatistics;

namespace Fablemarch.Server;

/// <summary>Stores players' battles by day, lineup and place, without the players' names.</summary>
sealed class LineupStatisticsStore(SqliteConnection file)
{
    /// <summary>A lineup that was used, and where.</summary>
    /// <param name="Heroes">Hero IDs, see <see cref="StoredReview.KeyOf"/>.</param>
    /// <param name="Place">
    /// Where the battle was fought, such as the stage or the League grade. <paramref name="Step"/> is the challenge
    /// level or the rank of the SuperMonster.
    /// </param>
    public readonly record struct LineupUse(Mode Mode, int Place, int Step, string Heroes, string Chain);

    /// <summary>
    /// Number of rows for which the totals are kept one minute longer. With fewer rows, they are kept for one minute.
    /// PERF: reading so many rows and calculating the totals takes 0.08 s, in which all players wait.
    /// </summary>
    const int RowsAMinute = 30_000;

    (DateTime Time, LineupTotals All)? totals;

    public void Add(DateOnly today, LineupUse use, bool isWon)
    {
        file.Run("DELETE FROM march WHERE day < $old", ("old", today.DayNumber - Days));
        file.Run("""
            INSERT INTO march VALUES ($day, $mode, $place, $step, $heroes, $chain, 1, $won)
            ON CONFLICT DO UPDATE SET battles = battles + 1, wins = wins + $won, chain = $chain
            """, ("day", today.DayNumber), ("mode", (int)use.Mode), ("place", use.Place), ("step", use.Step),
            ("heroes", use.Heroes), ("chain", use.Chain), ("won", isWon ? 1 : 0));
    }

    /// <summary>
    /// Totals of the last <see cref="Days"/> days, including today. Battles of the last minute may be missing, and of
    /// the last minutes if there are very many.
    /// </summary>
    public LineupTotals Totals(DateTime now)
    {
        if (totals is not { } known
            || (now - known.Time).Duration().TotalMinutes >= 1 + known.All.Uses.Count / RowsAMinute)
        {
            totals = known = (now, new(Read()));
        }
        return known.All;
    }

    /// <inheritdoc cref="LineupTotals.Uses"/>
    public IReadOnlyList<(LineupUse Use, BattleCounts Counts)> All(DateTime now) => Totals(now).Uses;

    /// <summary>Adds the totals up again when they are needed, because the file was changed from outside.</summary>
    public void Reload() => totals = null;

    List<(LineupUse Use, BattleCounts Counts)> Read()
    {
        // PERF: a lineup has a row for each day. Adding them up here would take three times as long.
        using var command = file.Command("SELECT mode, place, step, heroes, chain, battles, wins FROM march");
        return command.Rows(static row =>
        {
            var mode = (Mode)row.GetInt32(0);
            var use = new LineupUse(mode, row.GetInt32(1), row.GetInt32(2), row.GetString(3), row.GetString(4));
            return (use, new BattleCounts(row.GetInt64(5), row.GetInt64(6)));
        });
    }
}
