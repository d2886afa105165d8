namespace Fablemarch.Server;

/// <summary>Where a game that has logged in listens.</summary>
static class SocketAddressReply
{
    /// <summary>At the host that it has called itself. One address serves all circles.</summary>
    [ExtendsReply("Login")]
    static object Addresses(RequestContext context)
    {
        string address = $"{context.Host}{WebSocketEndpoint.Address}/{context.Lines.Invite(context.Account)}";
        return new { chat_address = address, conquest_address = address };
    }
}
