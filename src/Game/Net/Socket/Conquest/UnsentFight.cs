using System.Text.Json;
using System.Text.Json.Serialization;

namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// A finished fight of a conquest that the server hasn't confirmed. The fights are stored on this device, so that they
/// can be sent after the next start of the game. Each account has a file of its own.
/// </summary>
/// <param name="Party">ID of the party. Fights of an earlier conquest don't count.</param>
/// <param name="Place">ID of the place on the conquest map.</param>
/// <param name="Log">The compressed log.</param>
/// <param name="Left">State of the place after the fight, as text.</param>
/// <param name="At">End of the fight, in seconds since the start of the conquest.</param>
public sealed record UnsentFight(long Party, int Place, bool IsWon, string Log, string Left, int At)
{
    const string FileName = "UnsentFights";

    static string File =>
        FileInOutput.pathForDocumentsFile($"{FileName}{SettingManager.Instance.GetUserCode()}.json");

    /// <summary>
    /// Whether fights of any account are stored. Until the login has succeeded, the game doesn't know the player's
    /// account.
    /// </summary>
    public static bool ExistsForAnybody =>
        Directory.Exists(FileInOutput.Folder)
        && Directory.EnumerateFiles(FileInOutput.Folder, $"{FileName}*.json").Any();

    /// <summary>Hash of the log, by which the server recognizes a fight.</summary>
    [JsonIgnore] public string Hash => TextHash.Compute(Log);

    /// <summary>Returns the stored fights of the player's account, oldest first.</summary>
    public static List<UnsentFight> Load()
    {
        try
        {
            return FileInOutput.Read(File) is { } text ? LocalJson.Read<List<UnsentFight>>(text) : [];
        }
        catch (JsonException)
        {
            return []; // A power failure has damaged the file.
        }
    }

    /// <summary>
    /// Stores the fights of the player's account in place of the earlier ones. PERF: doesn't wait for the disk, amid a
    /// battle.
    /// </summary>
    public static void Save(IReadOnlyCollection<UnsentFight> all) => FileInOutput.Try(() =>
    {
        if (all.Count > 0) FileInOutput.writeStringToFileFromPath(LocalJson.Write(all), File, waits: false);
        else System.IO.File.Delete(File);
    });
}
