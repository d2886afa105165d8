namespace Fablemarch.Game.Net;

/// <summary>Tokens and passwords travel as plain fields: whoever is not on this machine is only spoken to under TLS.</summary>
static class ServerAddress
{
    /// <exception cref="FormatException">No whole address.</exception>
    public static Uri Safe(string url)
    {
        var address = new Uri(url);
        if (address.IsLoopback) return address;
        return address.Scheme switch
        {
            "http" => new UriBuilder(address) { Scheme = "https", Port = address.IsDefaultPort ? -1 : address.Port }.Uri,
            "ws" => new UriBuilder(address) { Scheme = "wss", Port = address.IsDefaultPort ? -1 : address.Port }.Uri,
            _ => address,
        };
    }
}
