using System.Text.Json;

namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Log of a finished battle that the server hasn't confirmed. It is stored on this device, so that it can be sent after
/// the next start of the game. Each account has a file of its own, because several players can share a device.
/// </summary>
/// <param name="Request">Name of the request that sends it.</param>
/// <param name="Log">The compressed log.</param>
/// <param name="Point">Formula of the points; null in modes that aren't ranked by points.</param>
public sealed record UnsentResult(string Request, string Log, string? Point)
{
    const string FileName = "UnsentResult";

    static string File => FindFile(SettingManager.Instance.GetUserCode());

    /// <summary>Whether a log of the player's account is stored.</summary>
    public static bool Exists => System.IO.File.Exists(File);

    /// <summary>
    /// Whether a log of any account is stored. Until the login has succeeded, the game doesn't know the player's
    /// account.
    /// </summary>
    public static bool ExistsForAnybody =>
        Directory.Exists(FileInOutput.Folder)
        && Directory.EnumerateFiles(FileInOutput.Folder, $"{FileName}*.json").Any();

    /// <summary>Returns the log of the player's account. Null if there is none.</summary>
    public static UnsentResult? Find()
    {
        if (FileInOutput.Read(File) is not { } text) return null;
        try
        {
            return LocalJson.Read<UnsentResult>(text);
        }
        catch (JsonException)
        {
            Delete(); // A power failure has damaged the file.
            return null;
        }
    }

    /// <summary>Stores the log in place of an earlier one. PERF: doesn't wait for the disk, amid a battle.</summary>
    public void Store() =>
        FileInOutput.Try(() => FileInOutput.writeStringToFileFromPath(LocalJson.Write(this), File, waits: false));

    public static void Delete()
    {
        if (Exists) FileInOutput.Try(() => System.IO.File.Delete(File));
    }

    /// <summary>
    /// Renames the file of older versions of the game, which had one file for all accounts. The account's code was in
    /// it.
    /// </summary>
    public static void RenameOldFile()
    {
        string old = FindFile("");
        if (FileInOutput.Read(old) is not { } text) return;
        string? account = null;
        try
        {
            account = LocalJson.Read<OldLog>(text).Account;
        }
        catch (JsonException)
        {
            // A power failure has damaged the file.
        }
        FileInOutput.Try(() =>
        {
            if (account == null || System.IO.File.Exists(FindFile(account))) System.IO.File.Delete(old);
            else System.IO.File.Move(old, FindFile(account));
        });
    }

    /// <param name="account">See <see cref="SettingManager.GetUserCode"/>.</param>
    static string FindFile(string account) => FileInOutput.pathForDocumentsFile($"{FileName}{account}.json");

    sealed record OldLog(string? Account);
}
