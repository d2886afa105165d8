using System.Globalization;
using Fablemarch.Rules;

namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Requests that should start a battle and have got no reply yet, see <see cref="BattleStartId"/>. Such a battle costs
/// nothing and isn't lost. They are stored on this device, because the player may close the game before a reply comes.
/// Each account has a file of its own.
/// </summary>
public static class UnseenStarts
{
    const string FileName = "UnseenStarts";

    static string File => FileInOutput.pathForDocumentsFile($"{FileName}{SettingManager.Instance.GetUserCode()}.txt");

    /// <summary>The requests of the player's account, separated by commas; empty for none.</summary>
    public static string Find() => Read(File);

    /// <summary>
    /// The requests of all accounts on this device, separated by commas. Until the login has succeeded, the game
    /// doesn't know the player's account.
    /// </summary>
    public static string FindAll() =>
        Directory.Exists(FileInOutput.Folder)
            ? string.Join(',', Directory.GetFiles(FileInOutput.Folder, $"{FileName}*.txt").Select(Read))
            : "";

    /// <param name="order">Number of the request.</param>
    public static void Add(int order)
    {
        string start = BattleStartId.Of(ReqKey.AuthKey, order.ToString(CultureInfo.InvariantCulture));
        string[] known = Find().Split(',', StringSplitOptions.RemoveEmptyEntries);
        if (known.Contains(start)) return;
        FileInOutput.Try(() =>
            FileInOutput.writeStringToFileFromPath(string.Join(',', [.. known, start]), File, waits: false));
    }

    /// <summary>Forgets the requests, because another battle has begun.</summary>
    public static void Clear()
    {
        if (System.IO.File.Exists(File)) FileInOutput.Try(() => System.IO.File.Delete(File));
    }

    static string Read(string path)
    {
        string text = FileInOutput.Read(path) ?? "";
        // A power failure may have damaged the file, and no request could be sent with an invalid header.
        return text.All(static letter => char.IsAsciiLetterOrDigit(letter) || letter is ' ' or ',') ? text : "";
    }

    /// <summary>Forgets the requests after each login, by which the server has been told.</summary>
    internal static void Register() => TestLogin.StateFilled += static _ => Clear();
}
