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

    static string File =>
        FileInOutput.pathForDocumentsFile($"{FileName}{SettingManager.Instance.GetUserCode()}.json");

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
}
