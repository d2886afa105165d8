using System.Buffers.Binary;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>
/// The accounts file with its backup. A damaged file or row is restored from the backup. The damaged file is renamed,
/// and kept until the next one.
/// </summary>
sealed class BackedUpDatabaseFile
{
    const int Unreadable = 1; // SQLite error code: a missing table or column, among others.
    const int Corrupt = 11; // SQLite error code: the file is damaged.
    const int NoDatabase = 26; // SQLite error code: the file is no database.
    const int CutShort = 522; // Extended SQLite error code: the file is shorter than expected.

    static readonly string[] parts = ["", "-wal", "-shm"]; // Ends of the names of the files that SQLite writes.

    static readonly Lazy<HashSet<string>> expectedColumns = new(() =>
    {
        using var file = Connect(":memory:");
        AccountMigrations.Upgrade(file);
        return AccountMigrations.Columns(file);
    });

    readonly string path, backupPath;
    readonly bool canBeginAnew;
    readonly List<string> repairs = [];

    /// <param name="canBeginAnew">
    /// Whether to begin without accounts if neither the file nor its backup can be read. Both are then renamed.
    /// </param>
    /// <exception cref="AccountsUnavailableException">
    /// Neither can be read, and <paramref name="canBeginAnew"/> is false. Both were left unchanged.
    /// </exception>
    public BackedUpDatabaseFile(string path, bool canBeginAnew)
    {
        (this.path, backupPath) = (path, path + ".copy");
        this.canBeginAnew = canBeginAnew;
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        bool isEmpty = !File.Exists(path) || new FileInfo(path).Length == 0;
        if (isEmpty ? !HasBackup : IsUndamaged(path)) return;
        if (FindBackupTime() is { } copied) RestoreFile(copied);
        else
        {
            CheckCanBeginAnew();
            string kept = FindFreeName(path);
            foreach (string part in parts)
                if (File.Exists(path + part)) File.Move(path + part, kept + part);
            KeepUnreadableBackup();
            RestoredFrom = DateTime.UnixEpoch;
        }
    }

    /// <summary>
    /// Time of the backup that replaced the file or a row. <see cref="DateTime.UnixEpoch"/> if there was no usable
    /// backup; null if nothing was damaged.
    /// </summary>
    public DateTime? RestoredFrom { get; private set; }

    /// <summary>What was damaged, and what has replaced it, for whoever runs the server. One sentence each.</summary>
    public IReadOnlyList<string> Repairs => repairs;

    public bool HasBackup => File.Exists(backupPath);

    string DamagedPath => path + ".spoilt";

    string NewBackupPath => backupPath + ".new";

    /// <summary>
    /// SQLite's journal of the backup. It exists only while the backup is updated, and after a crash.
    /// </summary>
    string JournalPath => backupPath + "-journal";

    public static SqliteConnection Connect(string path)
    {
        var file =
            new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        file.Open();
        RowChecksums.RegisterFunctions(file);
        return file;
    }

    /// <summary>
    /// Replaces damaged rows from the backup. Rows that the backup doesn't have are lost. All other rows stay as they
    /// are.
    /// </summary>
    /// <param name="file">The open accounts file, upgraded to the current version.</param>
    /// <exception cref="AccountsUnavailableException">The backup can't be read either, see the constructor.</exception>
    public void RestoreRows(SqliteConnection file)
    {
        var damaged = RowChecksums.FindDamaged(file, isInParallel: true);
        if (damaged.Count > 0)
        {
            var copied = FindBackupTime();
            if (copied == null && HasBackup) CheckCanBeginAnew();
            file.Run("PRAGMA wal_checkpoint(TRUNCATE)");
            string kept = copied == null ? FindFreeName(path) : DamagedPath;
            File.Copy(path, kept, overwrite: true);
            if (copied == null) KeepUnreadableBackup();
            else file.Run("ATTACH $copy AS copy", ("copy", backupPath));
            using (var all = file.BeginTransaction())
            {
                foreach (var (table, rows) in damaged)
                {
                    bool comesBack = RowChecksums.Replace(file, table, rows, copied == null ? null : "copy");
                    if (table == "account") RestoredFrom = comesBack ? copied : DateTime.UnixEpoch;
                    string end = comesBack ? $"They were replaced from the copy of {copied:u}."
                        : "Those of which there was no copy are lost.";
                    repairs.Add($"Damaged rows in the table {table}: {rows.Count}. {end} The file as it was is {kept}.");
                }
                all.Commit();
            }
            if (copied != null) file.Run("DETACH copy");
        }
        RowChecksums.Set(file);
    }

    /// <summary>
    /// Writes a new backup beside the old one, which <see cref="ReplaceBackup"/> then replaces. The accounts can be
    /// changed meanwhile.
    /// </summary>
    /// <exception cref="InvalidDataException">A row was damaged since it was written. The last backup is
    /// kept.</exception>
    public void WriteNewBackup()
    {
        File.Delete(NewBackupPath);
        if (File.Exists(JournalPath)) UndoInterruptedUpdate();
        try
        {
            PrivateFiles.Protect(NewBackupPath);
            using (var file = Connect(path))
            {
                file.Run("VACUUM INTO $fresh", ("fresh", NewBackupPath)); // SQLite takes an empty file.
                // Requests go on meanwhile. UseCopy, for which they have to wait, then has little left to do.
                file.Run("PRAGMA wal_checkpoint(PASSIVE)");
            }
            using (var written = Connect(NewBackupPath))
                if (RowChecksums.FindDamaged(written).Count > 0) throw Damaged();
            using (var written = File.OpenHandle(NewBackupPath, access: FileAccess.ReadWrite))
                RandomAccess.FlushToDisk(written);
        }
        catch
        {
            File.Delete(NewBackupPath); // On a full disk an incomplete backup would take the remaining space.
            throw;
        }
    }

    public static InvalidDataException Damaged() => new("a row is no longer as it was written");

    /// <summary>Begins to copy changed rows to the backup, which must exist.</summary>
    public BackupUpdate BeginUpdate() => new(path, backupPath);

    /// <summary>Replaces the backup by the file that <see cref="WriteNewBackup"/> has written.</summary>
    public void ReplaceBackup(SqliteConnection file)
    {
        // A checkpoint writes SQLite's log into the file. Otherwise the file could be older than its backup after a
        // crash.
        file.Run("PRAGMA wal_checkpoint(TRUNCATE)");
        File.Move(NewBackupPath, backupPath, overwrite: true);
    }

    /// <summary>
    /// Undoes a <see cref="BackupUpdate"/> that was interrupted by a crash, and deletes the journal. SQLite would
    /// otherwise apply it to the next backup.
    /// </summary>
    void UndoInterruptedUpdate()
    {
        try
        {
            using var file = Connect(backupPath);
            file.Ask("SELECT count(*) FROM sqlite_master"); // SQLite then applies the journal.
        }
        catch (SqliteException)
        {
            // The backup is damaged, and will be replaced.
        }
        File.Delete(JournalPath);
    }

    /// <summary>Replaces the accounts file by its backup. The damaged file is renamed.</summary>
    void RestoreFile(DateTime copied)
    {
        string fresh = path + ".new", state = File.Exists(path) ? $"damaged, and is now called {DamagedPath}" : "missing";
        // The backup is copied before anything else is changed, because the disk may be full.
        File.Copy(backupPath, fresh, overwrite: true);
        // SQLite would otherwise apply the log of the damaged file to the restored one.
        foreach (string part in parts)
            if (File.Exists(path + part)) File.Move(path + part, DamagedPath + part, overwrite: true);
        File.Move(fresh, path);
        RestoredFrom = copied;
        repairs.Add($"{path} was {state}. Its copy of {copied:u} has replaced it: what players did later is lost.");
    }

    void CheckCanBeginAnew()
    {
        if (canBeginAnew) return;
        throw new AccountsUnavailableException(AccountsUnavailableException.Reason.Damaged,
            new InvalidDataException($"{path} is damaged, and {backupPath} can't replace it."));
    }

    /// <summary>Renames a damaged backup. The next one would otherwise replace it.</summary>
    void KeepUnreadableBackup()
    {
        if (HasBackup) File.Move(backupPath, FindFreeName(backupPath));
    }

    /// <summary>
    /// Returns an unused name under which a damaged file is kept, so that the operator can still repair it.
    /// </summary>
    static string FindFreeName(string file)
    {
        int number = 1;
        while (File.Exists($"{file}.unreadable{number}")) number++;
        return $"{file}.unreadable{number}";
    }

    /// <summary>Returns when the backup was written; null if there is none, or it is damaged.</summary>
    DateTime? FindBackupTime()
    {
        // The time must be read first, because checking the backup may upgrade it and so change the time.
        var copied = File.GetLastWriteTimeUtc(backupPath);
        return HasBackup && IsUndamaged(backupPath) ? copied : null;
    }

    static bool IsUndamaged(string path)
    {
        try
        {
            if (!HasUndamagedHeader(path)) return false;
            using var file = Connect(path);
            if (file.Ask("PRAGMA integrity_check") is not "ok")
            {
                using var repair = file.BeginTransaction();
                file.Run("REINDEX"); // Only an index may be damaged. It can be built again from the rows.
                if (file.Ask("PRAGMA integrity_check") is not "ok") return false;
                repair.Commit();
            }
            AccountMigrations.Upgrade(file);
            if (!AccountMigrations.Columns(file).IsSupersetOf(expectedColumns.Value)) return false;
            RowChecksums.ReadAll(file); // The integrity check doesn't notice a file that ends too early.
            return true;
        }
        catch (SqliteException fault) when (fault.SqliteErrorCode is Unreadable or Corrupt or NoDatabase
            || fault.SqliteExtendedErrorCode == CutShort)
        {
            return false;
        }
    }

    /// <summary>
    /// Checks the file format and the version in the header. Each is stored twice, and SQLite's own check doesn't
    /// compare them.
    /// </summary>
    static bool HasUndamagedHeader(string path)
    {
        Span<byte> head = stackalloc byte[100];
        using var file = File.OpenHandle(path, share: FileShare.ReadWrite | FileShare.Delete);
        if (RandomAccess.Read(file, head, 0) < head.Length) return false;
        int version = BinaryPrimitives.ReadInt32BigEndian(head[60..]),
            again = BinaryPrimitives.ReadInt32BigEndian(head[68..]);
        return head[18] == head[19] && (again == version || again == 0); // Older games wrote the version once.
    }
}
