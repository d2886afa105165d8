using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>The accounts' file with a second copy that is whole at any moment. It steps in when the first is not; that one is put aside for whoever wants to look into it.</summary>
sealed class SafeFile
{
    const int Unreadable = 1, Corrupt = 11, NoDatabase = 26, CutShort = 522;

    readonly string path, copy;

    public SafeFile(string path)
    {
        (this.path, copy) = (path, path + ".copy");
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        bool isEmpty = !File.Exists(path) || new FileInfo(path).Length == 0;
        if (isEmpty ? !File.Exists(copy) : IsWhole(path)) return;
        BackAt = DateTime.UnixEpoch;
        foreach (string part in (string[])["", "-wal", "-shm"]) // What belongs to the spoilt one must not be taken for the copy's.
            if (File.Exists(path + part)) File.Move(path + part, path + ".spoilt" + part, overwrite: true);
        if (!File.Exists(copy) || !IsWhole(copy)) return;
        BackAt = File.GetLastWriteTimeUtc(copy);
        File.Copy(copy, path + ".new", overwrite: true);
        File.Move(path + ".new", path);
    }

    /// <summary>When the copy was made that had to step in; the beginning of time when there was none.</summary>
    public DateTime? BackAt { get; }

    public static SqliteConnection Connect(string path)
    {
        var file = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        file.Open();
        return file;
    }

    public void Copy(SqliteConnection file)
    {
        string fresh = copy + ".new";
        File.Delete(fresh);
        file.Run("PRAGMA wal_checkpoint(TRUNCATE)"); // The first must never be older than the second.
        file.Run("VACUUM INTO $fresh", ("fresh", fresh));
        using (var written = File.OpenHandle(fresh, access: FileAccess.ReadWrite)) RandomAccess.FlushToDisk(written);
        File.Move(fresh, copy, overwrite: true);
    }

    static bool IsWhole(string path)
    {
        try
        {
            using var file = Connect(path);
            return file.Ask("PRAGMA integrity_check") is "ok"
                && file.Ask("SELECT count(*) FROM sqlite_master WHERE name = 'account'") is 1L
                && file.Ask("SELECT count(*) FROM account WHERE NOT json_valid(state)") is 0L;
        }
        catch (SqliteException fault) when (fault.SqliteErrorCode is Unreadable or Corrupt or NoDatabase || fault.SqliteExtendedErrorCode == CutShort)
        {
            return false;
        }
    }
}
