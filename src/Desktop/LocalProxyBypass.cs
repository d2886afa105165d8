using System.Net;

namespace Fablemarch.Desktop;

/// <summary>The proxy of the player's system, but not for a server on this machine: some proxies would look for it elsewhere.</summary>
sealed class LocalProxyBypass(IWebProxy system) : IWebProxy
{
    public ICredentials? Credentials { get => system.Credentials; set => system.Credentials = value; }

    public Uri? GetProxy(Uri destination) => IsBypassed(destination) ? null : system.GetProxy(destination);

    public bool IsBypassed(Uri host) => host.IsLoopback || system.IsBypassed(host);
}
