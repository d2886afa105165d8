using System.Net;

namespace Fablemarch.Desktop;

/// <summary>Uses the system's proxy, except for a server on this machine, which some proxies can't reach.</summary>
sealed class LocalProxyBypass(IWebProxy system) : IWebProxy
{
    public ICredentials? Credentials { get => system.Credentials; set => system.Credentials = value; }

    public Uri? GetProxy(Uri destination) => IsBypassed(destination) ? null : system.GetProxy(destination);

    public bool IsBypassed(Uri host) => host.IsLoopback || system.IsBypassed(host);
}
