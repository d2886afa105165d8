using Microsoft.Data.Sqlite;

namespace Fablemarch.Server;

/// <summary>The accounts while one server has them. Two would each keep what they know and forget what the other has counted.</summary>
sealed class AccountFileLock : IDisposable
{
    /// <summary>As the systems number a file that another program holds: Linux, macOS, and Windows twice.</summary>
    static readonly int[] held = [11, 35, 32, 33];

    /// <summary>Three seconds, a tenth at a time.</summary>
    const int Patience = 30, Pause = 100;

    readonly FileStream? claim;

    /// <param name="path">None for accounts that pass with the server.</param>
    /// <exception cref="AccountsUnavailableException">Somebody has them, or they cannot be kept here.</exception>
    public AccountFileLock(string? path)
    {
        try
        {
            if (path != null)
            {
                claim = Claim(path);
                PrivateFiles.Protect(path);
            }
            Store = new AccountStore(path);
        }
        catch (Exception fault) when (WhyClosed(fault) is { } why)
        {
            claim?.Dispose();
            throw new AccountsUnavailableException(why, fault);
        }
    }

    public AccountStore Store { get; }

    /// <summary>The store has been closed before, by whoever works with it.</summary>
    public void Dispose() => claim?.Dispose();

    /// <summary>A game that has just been closed, or has crashed, may hold them for a moment.</summary>
    static FileStream Claim(string path)
    {
        PrivateFiles.CreateFolder(Path.GetDirectoryName(Path.GetFullPath(path))!);
        for (int tries = Patience; ; tries--)
            try
            {
                return new FileStream(path + ".lock", FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException fault) when (IsHeld(fault) && tries > 0)
            {
                Thread.Sleep(Pause);
            }
    }

    static bool IsHeld(IOException fault) => held.Contains(fault.HResult & 0xFFFF);

    static AccountsUnavailableException.Reason? WhyClosed(Exception fault) => fault switch
    {
        IOException one when IsHeld(one) => AccountsUnavailableException.Reason.InUse,
        InvalidDataException => AccountsUnavailableException.Reason.Newer,
        _ => SqliteExtensions.IsUnwritable(fault) ? AccountsUnavailableException.Reason.Unwritable : null,
    };
}
