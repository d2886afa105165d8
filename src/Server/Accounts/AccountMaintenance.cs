using Microsoft.AspNetCore.Http;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>
/// Updates the backup of the accounts every few seconds, and deletes unused accounts and old replies every minute.
/// </summary>
sealed class AccountMaintenance : IDisposable
{
    /// <summary>
    /// Pause after an attempt to copy the accounts that has failed, as a multiple of the time that it took.
    /// </summary>
    const int PauseFactor = 20;

    /// <summary>Time until the accounts are copied for the first time, and least pause between two copies.</summary>
    static readonly TimeSpan leastPause = TimeSpan.FromSeconds(10);

    /// <summary>Longest pause between two copies. A copy seems to take days if the machine sleeps meanwhile.</summary>
    static readonly TimeSpan longestPause = TimeSpan.FromMinutes(15);

    static readonly TimeSpan minute = TimeSpan.FromMinutes(1);

    readonly AccountStore accounts;
    readonly LimitedLog log;
    readonly ITimer backupTimer, deletionTimer;

    public AccountMaintenance(AccountStore accounts, RequestContextFactory contexts, TransactionRunner runner,
        TimeProvider time, LimitedLog log)
    {
        this.accounts = accounts;
        this.log = log;
        backupTimer = time.CreateTimer(_ =>
        {
            long begun = time.GetTimestamp();
            UpdateBackup();
            // Writing the whole file again and again would keep the disk busy.
            var pause = accounts.Backup?.NeedsWholeFile == true ? PauseFactor * time.GetElapsedTime(begun) : leastPause;
            backupTimer!.Change(TimeSpan.FromTicks(Math.Clamp(pause.Ticks, leastPause.Ticks, longestPause.Ticks)),
                Timeout.InfiniteTimeSpan);
        }, null, leastPause, Timeout.InfiniteTimeSpan);
        deletionTimer = time.CreateTimer(_ => runner.Run("unused accounts", () =>
        {
            var context = contexts.Create(FormCollection.Empty);
            context.NewAccounts.DeleteUnused(context);
            accounts.Sessions.DeleteOldReplies(context.Now);
        }), null, minute, minute);
    }

    /// <summary>Ends the timers, and updates the backup for the last time.</summary>
    public void Dispose()
    {
        backupTimer.Dispose();
        deletionTimer.Dispose();
        UpdateBackup();
    }

    void UpdateBackup()
    {
        try
        {
            accounts.Backup?.Update();
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or InvalidDataException
            or SqliteException)
        {
            log.Write($"The accounts have no new second copy: {fault.Message}");
        }
    }
}
