using System.Globalization;
using Fablemarch.Rules;

namespace Fablemarch.Game.Net.Http;

/// <summary>
/// The last request of each account that should start a battle, see <see cref="BattleStartId"/>, until the battle has
/// begun. It is stored on this device, because the player may close the game before a reply comes. The next login then
/// tells the server, and the battle costs nothing and isn't lost.
/// </summary>
public static class UnseenStarts
{
    const string FileName = "UnseenStarts";

    static string File => FileInOutput.pathForDocumentsFile($"{FileName}{SettingManager.Instance.GetUserCode()}.txt");

    /// <summary>
    /// The requests of all accounts on this device, separated by commas. Until the login has succeeded, the game
    /// doesn't know the player's account.
    /// </summary>
    public static string FindAll() =>
        Directory.Exists(FileInOutput.Folder)
            ? string.Join(',', Directory.GetFiles(FileInOutput.Folder, $"{FileName}*.txt").Select(Read))
            : "";

    /// <summary>Stores a request in place of the last one, which has got a reply.</summary>
    /// <param name="order">Number of the request.</param>
    public static void Store(int order)
    {
        string start = BattleStartId.Of(ReqKey.AuthKey, order.ToString(CultureInfo.InvariantCulture));
        FileInOutput.Try(() => FileInOutput.writeStringToFileFromPath(start, File, waits: false));
    }

    /// <summary>Forgets the request of the player's account, because the battle has begun.</summary>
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

    /// <summary>Forgets the request after each login, by which the server has been told.</summary>
    internal static void Register() => TestLogin.StateFilled += static _ => Clear();
}
