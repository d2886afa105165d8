namespace Fablemarch.Server;

/// <summary>Adds the addresses for WebSocket connections to the reply to the login.</summary>
static class SocketAddressReply
{
    /// <summary>
    /// Creates the addresses from the host name by which the game has reached this server. All channels share one
    /// address.
    /// </summary>
    internal static object Addresses(RequestContext context)
    {
        string address =
            $"{context.Host}{WebSocketEndpoint.Address}/{context.Connections.CreateAddress(context.Account)}";
        return new { chat_address = address, conquest_address = address };
    }
}
