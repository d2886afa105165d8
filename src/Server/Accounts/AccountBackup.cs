using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>
/// Keeps the backup of the accounts up to date. Transactions go on while it is written.
/// </summary>
/// <param name="files">The database file and its backup.</param>
/// <param name="file">The connection that makes all changes.</param>
/// <param name="transactionLock">Held during each transaction.</param>
sealed class AccountBackup(BackedUpDatabaseFile files, SqliteConnection file, Lock transactionLock)
{
    readonly Lock updateLock = new();
    readonly ChangedRows changedRows = new(file);

    /// <summary>Whether the database may contain changes that the backup lacks.</summary>
    bool isOutdated = !files.HasBackup;

    bool isStopped;

    /// <summary>
    /// Whether the next update copies the whole file, because the backup may lack more than the changed rows: at the
    /// start, after a fault, and after a change by another program.
    /// </summary>
    public bool NeedsWholeFile { get; private set; } = true;

    /// <summary>Call this in each transaction that has changed something.</summary>
    public void NoteChange() => isOutdated = true;

    /// <summary>Call this in a transaction if another program has changed the file.</summary>
    public void NoteForeignChange() => NeedsWholeFile = true;

    /// <summary>Updates the backup file if anything has changed.</summary>
    public void Update()
    {
        lock (updateLock)
        {
            bool isWhole;
            lock (transactionLock)
            {
                if (!isOutdated || isStopped) return;
                isWhole = NeedsWholeFile || !files.HasBackup;
                NeedsWholeFile = false;
            }
            bool isCopied = false;
            try
            {
                using var update = isWhole ? null : files.BeginUpdate();
                List<(string, long)> changes;
                lock (transactionLock)
                {
                    changes = changedRows.Take();
                    update?.Begin();
                    isOutdated = false;
                }
                if (update == null) CopyWholeFile();
                else update.Copy(changes);
                isCopied = true;
            }
            finally
            {
                if (!isCopied)
                    lock (transactionLock) isOutdated = NeedsWholeFile = true;
            }
        }
    }

    /// <summary>Waits until the current update has ended, and begins no other one.</summary>
    public void Stop()
    {
        lock (updateLock) isStopped = true;
    }

    void CopyWholeFile()
    {
        files.WriteNewBackup();
        lock (transactionLock) files.ReplaceBackup(file);
    }
}
