using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Http;

namespace Fablemarch.Server;

/// <summary>
/// Finds the address from which a request comes, so that one stranger can't use up what is meant for all.
/// </summary>
/// <param name="proxy">The proxy whose header <c>X-Forwarded-For</c> is trusted; null for none.</param>
sealed class ClientAddresses(IPAddress? proxy)
{
    const string Header = "X-Forwarded-For";

    /// <summary>Number of bytes of an IPv6 address that all devices of a household share.</summary>
    const int NetworkBytes = 8;

    /// <returns>Empty if the address is of no use, because all players connect through a program on this
    /// machine.</returns>
    public string Of(HttpRequest request)
    {
        var address = Plain(request.HttpContext.Connection.RemoteIpAddress);
        // A proxy adds the address at the end. What stands before it can be invented.
        if (proxy != null && address?.Equals(Plain(proxy)) == true)
            address = IPEndPoint.TryParse(request.Headers[Header].ToString().Split(',')[^1].Trim(), out var client)
                ? Plain(client.Address)
                : null;
        if (address == null || IPAddress.IsLoopback(address)) return "";
        return address.AddressFamily == AddressFamily.InterNetworkV6
            ? Convert.ToHexString(address.GetAddressBytes().AsSpan(0, NetworkBytes))
            : $"{address}";
    }

    static IPAddress? Plain(IPAddress? address) =>
        address is { IsIPv4MappedToIPv6: true } ? address.MapToIPv4() : address;
}
