using System.Text.Json;

namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Log of a finished battle that the server hasn't confirmed. It is stored on this device, so that it can be sent after
/// the next start of the game.
/// </summary>
/// <param name="Account">Code of the player's account, see <see cref="SettingManager.GetUserCode"/>.</param>
/// <param name="Request">Name of the request that sends it.</param>
/// <param name="Log">The compressed log.</param>
/// <param name="Point">Formula of the points; null in modes that aren't ranked by points.</param>
public sealed record UnsentResult(string Account, string Request, string Log, string? Point)
{
    const string FileName = "UnsentResult.json";

    static string File => FileInOutput.pathForDocumentsFile(FileName);

    /// <summary>Whether a log is stored, of any account.</summary>
    public static bool Exists => System.IO.File.Exists(File);

    /// <summary>Returns the stored log. Null if there is none of the player's account.</summary>
    public static UnsentResult? Find()
    {
        if (FileInOutput.Read(File) is not { } text) return null;
        try
        {
            var left = LocalJson.Read<UnsentResult>(text);
            return left.Account == SettingManager.Instance.GetUserCode() ? left : null;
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
