using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>
/// Locks the accounts file for one server. Two servers would keep their own copies and overwrite each other's changes.
/// </summary>
sealed class AccountFileLock : IDisposable
{
    /// <summary>
    /// Error codes for a file that another program has locked: one on Linux, one on macOS and two on Windows.
    /// </summary>
    static readonly int[] lockedErrors = [11, 35, 32, 33];

    /// <summary>
    /// Attempts: number of attempts to lock the file. AttemptInterval: milliseconds between two attempts.
    /// </summary>
    const int Attempts = 30, AttemptInterval = 100;

    readonly FileStream? lockFile;

    /// <param name="path">Path of the accounts file. Null for accounts that end with the server.</param>
    /// <param name="canBeginAnew">See <see cref="BackedUpDatabaseFile"/>.</param>
    /// <exception cref="AccountsUnavailableException">
    /// Another server uses the accounts, a newer version has written them, the folder can't be written to, or the
    /// accounts can't be read.
    /// </exception>
    public AccountFileLock(string? path, bool canBeginAnew = true)
    {
        try
        {
            if (path != null)
            {
                lockFile = OpenLockFile(path);
                PrivateFiles.Protect(path);
            }
            Store = new AccountStore(path, canBeginAnew);
        }
        catch (AccountsUnavailableException)
        {
            lockFile?.Dispose();
            throw;
        }
        catch (Exception fault) when (FindReason(fault) is { } why)
        {
            lockFile?.Dispose();
            throw new AccountsUnavailableException(why, fault);
        }
    }

    public AccountStore Store { get; }

    /// <summary>Releases the lock. The store must have been closed before.</summary>
    public void Dispose() => lockFile?.Dispose();

    /// <summary>
    /// Opens the lock file exclusively. It tries several times, because a game that was just closed may still hold the
    /// file.
    /// </summary>
    static FileStream OpenLockFile(string path)
    {
        PrivateFiles.CreateFolder(Path.GetDirectoryName(Path.GetFullPath(path))!);
        for (int tries = Attempts; ; tries--)
            try
            {
                return new FileStream(path + ".lock", FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException fault) when (IsLocked(fault) && tries > 0)
            {
                Thread.Sleep(AttemptInterval);
            }
    }

    static bool IsLocked(IOException fault) => lockedErrors.Contains(fault.HResult & 0xFFFF);

    static AccountsUnavailableException.Reason? FindReason(Exception fault) => fault switch
    {
        IOException one when IsLocked(one) => AccountsUnavailableException.Reason.InUse,
        InvalidDataException => AccountsUnavailableException.Reason.Newer,
        _ => SqliteExtensions.IsUnwritable(fault) ? AccountsUnavailableException.Reason.Unwritable : null,
    };
}
