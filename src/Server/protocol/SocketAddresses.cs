namespace Fablemarch.Server;

/// <summary>Where a game that has logged in listens.</summary>
static class SocketAddresses
{
    /// <summary>At the host that it has called itself. One address serves all circles.</summary>
    [AddsTo("Login")]
    static object Addresses(Call call)
    {
        string address = $"{call.Host}{Exchange.Address}/{call.Lines.Invite(call.Account)}";
        return new { chat_address = address, conquest_address = address };
    }
}
