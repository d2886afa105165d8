using System.Buffers.Binary;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>The accounts' file with a second copy that is whole at any moment. It steps in for a file or a row that is
/// not; what was spoilt is put aside for whoever wants to look into it.</summary>
sealed class BackedUpDatabaseFile
{
    const int Unreadable = 1, Corrupt = 11, NoDatabase = 26, CutShort = 522;

    static readonly Lazy<HashSet<string>> columns = new(() =>
    {
        using var file = Connect(":memory:");
        AccountMigrations.Upgrade(file);
        return AccountMigrations.Columns(file);
    });

    readonly string path, copy;

    public BackedUpDatabaseFile(string path)
    {
        (this.path, copy) = (path, path + ".copy");
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        bool isEmpty = !File.Exists(path) || new FileInfo(path).Length == 0;
        if (isEmpty ? !HasCopy : IsWhole(path)) return;
        var (isThere, copied) = CheckCopy();
        string fresh = path + ".new";
        if (isThere) File.Copy(copy, fresh, overwrite: true); // Before anything else: the disk may be full.
        foreach (string part in (string[])["", "-wal", "-shm"]) // What belongs to the spoilt one must not be taken for the copy's.
            if (File.Exists(path + part)) File.Move(path + part, Spoilt + part, overwrite: true);
        if (isThere) File.Move(fresh, path);
        RestoredFrom = copied;
    }

    /// <summary>When the copy was made that had to step in; the beginning of time when there was none.</summary>
    public DateTime? RestoredFrom { get; private set; }

    public bool HasCopy => File.Exists(copy);

    string Spoilt => path + ".spoilt";

    public static SqliteConnection Connect(string path)
    {
        var file = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        file.Open();
        RowChecksums.Teach(file);
        return file;
    }

    /// <summary>Each spoilt row comes back from the copy. What that does not know either begins anew, and nothing else does.</summary>
    /// <param name="file">As this version writes it.</param>
    public void RestoreRows(SqliteConnection file)
    {
        var spoilt = RowChecksums.Spoilt(file);
        if (spoilt.Count > 0)
        {
            file.Run("PRAGMA wal_checkpoint(TRUNCATE)");
            File.Copy(path, Spoilt, overwrite: true);
            var (isThere, copied) = CheckCopy();
            if (isThere) file.Run("ATTACH $copy AS copy", ("copy", copy));
            using (var all = file.BeginTransaction())
            {
                foreach (var (table, rows) in spoilt)
                {
                    bool comesBack = RowChecksums.Replace(file, table, rows, isThere ? "copy" : null);
                    if (table == "account") RestoredFrom = comesBack ? copied : DateTime.UnixEpoch;
                }
                all.Commit();
            }
            if (isThere) file.Run("DETACH copy");
        }
        RowChecksums.Set(file);
    }

    /// <exception cref="InvalidDataException">Something in it has become unreadable meanwhile: the last copy is worth more.</exception>
    public void Copy(SqliteConnection file)
    {
        string fresh = copy + ".new";
        File.Delete(fresh);
        try
        {
            file.Run("PRAGMA wal_checkpoint(TRUNCATE)"); // The first must never be older than the second.
            PrivateFiles.Protect(fresh);
            file.Run("VACUUM INTO $fresh", ("fresh", fresh)); // It takes an empty file.
            using (var written = Connect(fresh))
                if (RowChecksums.Spoilt(written).Count > 0) throw new InvalidDataException("a row is no longer as it was written");
            using (var written = File.OpenHandle(fresh, access: FileAccess.ReadWrite)) RandomAccess.FlushToDisk(written);
            File.Move(fresh, copy, overwrite: true);
        }
        finally
        {
            File.Delete(fresh); // On a full disk half of it would take the last room.
        }
    }

    /// <summary>Whether it can step in, and since when it has not changed.</summary>
    (bool IsThere, DateTime Copied) CheckCopy()
    {
        var copied = File.GetLastWriteTimeUtc(copy); // Bringing it up to date changes that.
        return HasCopy && IsWhole(copy) ? (true, copied) : (false, DateTime.UnixEpoch);
    }

    static bool IsWhole(string path)
    {
        try
        {
            if (!HasWholeHead(path)) return false;
            using var file = Connect(path);
            if (file.Ask("PRAGMA integrity_check") is not "ok")
            {
                file.Run("REINDEX"); // All that an index knows stands in the rows.
                if (file.Ask("PRAGMA integrity_check") is not "ok") return false;
            }
            AccountMigrations.Upgrade(file);
            if (!AccountMigrations.Columns(file).IsSupersetOf(columns.Value)) return false;
            RowChecksums.Spoilt(file); // The other check does not miss the end of a long row.
            return true;
        }
        catch (SqliteException fault) when (fault.SqliteErrorCode is Unreadable or Corrupt or NoDatabase || fault.SqliteExtendedErrorCode == CutShort)
        {
            return false;
        }
    }

    /// <summary>What no check of SQLite compares: how the file is written, and its version, each of which stands there twice.</summary>
    static bool HasWholeHead(string path)
    {
        Span<byte> head = stackalloc byte[100];
        using var file = File.OpenHandle(path, share: FileShare.ReadWrite | FileShare.Delete);
        if (RandomAccess.Read(file, head, 0) < head.Length) return false;
        int version = BinaryPrimitives.ReadInt32BigEndian(head[60..]), again = BinaryPrimitives.ReadInt32BigEndian(head[68..]);
        return head[18] == head[19] && (again == version || again == 0); // Older games wrote it once.
    }
}
