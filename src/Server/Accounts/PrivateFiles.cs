namespace Fablemarch.Server;

/// <summary>
/// Restricts the permissions of the accounts and settings files: only the user who runs the game or the server can read
/// them.
/// </summary>
static class PrivateFiles
{
    const UnixFileMode File = UnixFileMode.UserRead | UnixFileMode.UserWrite, Folder = File | UnixFileMode.UserExecute;

    /// <summary>
    /// Creates a private folder. An existing folder keeps its permissions, unless it is the game's own.
    /// </summary>
    public static void CreateFolder(string folder)
    {
        // There the folders of a user are private already.
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(folder);
        else if (!Directory.Exists(folder)) Directory.CreateDirectory(folder, Folder);
        else if (folder == GameServer.Home) Change(folder, Folder);
    }

    /// <summary>
    /// Makes a file private. If it doesn't exist, creates an empty one, so that nothing is written before the
    /// permissions are set.
    /// </summary>
    public static void Protect(string file)
    {
        if (OperatingSystem.IsWindows()) return;
        if (System.IO.File.Exists(file)) Change(file, File);
        else
            new FileStream(file,
                new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write,
                    UnixCreateMode = File }).Dispose();
    }

    static void Change(string path, UnixFileMode mode)
    {
        try
        {
            if (!OperatingSystem.IsWindows() && System.IO.File.GetUnixFileMode(path) != mode)
                System.IO.File.SetUnixFileMode(path, mode);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            // Some disks know no modes, and the accounts can be used all the same.
        }
    }
}
