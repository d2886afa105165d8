namespace Fablemarch.Game.Net;

/// <summary>
/// Changes addresses of other machines to their encrypted form (https or wss), because requests contain passwords and
/// tokens as plain text.
/// </summary>
static class ServerAddress
{
    /// <summary>Returns the address with https or wss, unless it is on this machine.</summary>
    /// <exception cref="FormatException">The text is no absolute address.</exception>
    public static Uri ToEncrypted(string url)
    {
        var address = new Uri(url);
        if (address.IsLoopback) return address;
        return address.Scheme switch
        {
            "http" =>
                new UriBuilder(address) { Scheme = "https", Port = address.IsDefaultPort ? -1 : address.Port }.Uri,
            "ws" => new UriBuilder(address) { Scheme = "wss", Port = address.IsDefaultPort ? -1 : address.Port }.Uri,
            _ => address,
        };
    }
}
