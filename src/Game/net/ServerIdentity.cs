using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Fablemarch.Game.Net;

/// <summary>
/// Identifies this device to the game server. Each server gets a number of its own, so that whoever runs a server can't sign in at another one in
/// the player's name.
/// </summary>
public static class ServerIdentity
{
    const string Own = "home";

    /// <summary>
    /// Name of the current game server, under which the device stores the player's account there. It is the same for all spellings of an
    /// address, and for the server inside the game, whose port changes with each start.
    /// </summary>
    public static string Server => IsOwn ? Own : NameOf(ContentManager.GAME_SERVER_URL);

    /// <summary>Whether the current game server runs inside the game.</summary>
    public static bool IsOwn => ContentManager.IsOwnServer;

    /// <summary>The number by which the current game server knows this device. Another server's number can't be calculated from it.</summary>
    public static string DeviceNumber =>
        Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(Loop.Current.Device.Id), Encoding.UTF8.GetBytes(Server)));

    static string NameOf(string url)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out _)) return url;
        var address = ServerAddress.ToEncrypted(url);
        string host = address.IsLoopback ? "localhost" : address.IdnHost.TrimEnd('.');
        return string.Create(CultureInfo.InvariantCulture, $"{host}:{address.Port}");
    }
}
