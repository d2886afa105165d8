namespace Fablemarch.Server;

/// <summary>Adds the addresses for WebSocket connections to the reply to the login.</summary>
static class SocketAddressReply
{
    /// <summary>Uses the host by which the game has reached this server. All channels have the same address.</summary>
    [ExtendsReply("Login")]
    static object Addresses(RequestContext context)
    {
        string address = $"{context.Host}{WebSocketEndpoint.Address}/{context.Lines.Invite(context.Account)}";
        return new { chat_address = address, conquest_address = address };
    }
}
