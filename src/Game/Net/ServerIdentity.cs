using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Fablemarch.Game.Net;

/// <summary>
/// Identifies this device to the game server. Each server gets a number of its own, so that whoever runs a server can't
/// sign in at another one in the player's name.
/// </summary>
public static class ServerIdentity
{
    /// <summary><see cref="Server"/> of the server inside the game.</summary>
    internal const string Own = "home";

    /// <summary>
    /// Public ID of the accounts on the current server. It stays the same when the server moves to another address.
    /// Empty before the server has sent it, and for servers of older versions.
    /// </summary>
    /// <remarks>Any server can copy the ID of another one, so it proves nothing.</remarks>
    public static string AccountsId { get; private set; } = "";

    /// <summary>
    /// Name of the current game server, under which the device stores the player's account there. It is the same for
    /// all spellings of an address, and for the server inside the game, whose port changes with each start. Servers
    /// that share an address have different names, for example two that are reached through tunnels with the same port.
    /// </summary>
    public static string Server
    {
        get
        {
            if (IsOwn) return Own;
            return AccountsId == "" ? Address : $"{Address}/{AccountsId}";
        }
    }

    /// <summary>Address of the current game server in a form that is the same for all its spellings.</summary>
    public static string Address => NameOf(ContentManager.GAME_SERVER_URL);

    /// <summary>Whether the current game server runs inside the game.</summary>
    public static bool IsOwn => ContentManager.IsOwnServer;

    /// <summary>
    /// The number by which the current game server knows this device. Another server's number can't be calculated from
    /// it.
    /// </summary>
    public static string DeviceNumber =>
        Convert.ToHexStringLower(
            HMACSHA256.HashData(Encoding.UTF8.GetBytes(Loop.Current.Device.Id), Encoding.UTF8.GetBytes(Server)));

    /// <summary>Stores the ID that the current server has sent. Anything that isn't an ID is ignored.</summary>
    internal static void Recognize(string accountsId)
    {
        AccountsId = accountsId.Length == 32 && accountsId.All(char.IsAsciiHexDigitLower) ? accountsId : "";
        SettingManager.Instance.settingData.EnterServer();
    }

    internal static void ResetStatics() => AccountsId = "";

    static string NameOf(string url)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out _)) return url;
        var address = ServerAddress.ToEncrypted(url);
        string host = address.IsLoopback ? "localhost" : address.IdnHost.TrimEnd('.');
        return string.Create(CultureInfo.InvariantCulture, $"{host}:{address.Port}");
    }
}
