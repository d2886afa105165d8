using System.Security.Cryptography;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// All open WebSocket connections. Use this only inside <see cref="AccountStore.RunTransaction"/>: messages are sent
/// after the transaction was saved.
/// </summary>
sealed class ClientConnections(AccountStore accounts)
{
    readonly List<ClientConnection> open = [];

    /// <summary>
    /// Limits for messages by account and channel, see <see cref="ClientConnection.Said"/>. They are kept here so that
    /// reconnecting doesn't reset them.
    /// </summary>
    readonly Dictionary<(long Account, ChannelKind Channel), RateLimit> messageLimits = [];

    /// <summary>
    /// Creates a secret address for the WebSocket connections of an account, and closes its older connections.
    /// </summary>
    public string CreateAddress(Account account)
    {
        string key = RandomNumberGenerator.GetHexString(32, lowercase: true);
        account.ConnectionKeyHash = TextHash.Compute(key);
        CloseAll(account.Id);
        return $"{account.Id}-{key}";
    }

    /// <summary>Closes all connections of an account.</summary>
    public void CloseAll(long account)
    {
        ClientConnection[] old = [.. open.Where(connection => connection.Account == account)];
        accounts.AfterCommit(() => Array.ForEach(old, connection => connection.Socket.Close()));
    }

    /// <summary>Finds the account to which a secret address belongs.</summary>
    /// <returns>ID of the account to which a secret address belongs, or 0.</returns>
    public long AccountForKey(string address) =>
        address.Split('-') is [var id, var key] && long.TryParse(id, out long account)
            && accounts.Find(account)?.ConnectionKeyHash == TextHash.Compute(key)
            ? account : 0;

    /// <summary>IDs of all accounts that are connected to a channel, each once.</summary>
    public IEnumerable<long> GetAccounts(ChannelKind kind) =>
        GetConnections(kind).Select(connection => connection.Account).Distinct();

    public IEnumerable<ClientConnection> GetConnections(ChannelKind kind) =>
        open.Where(connection => connection.Channel == kind && !connection.Socket.IsClosed);

    /// <summary>
    /// Sends a message to those of the given accounts that are connected to the channel:
    /// <c>context.Connections.Send(ChannelKind.Party, "ConquestReady", new { nickname, ready }, members)</c>
    /// </summary>
    public void Send(ChannelKind kind, string message, object payload, params IEnumerable<long> to)
    {
        string text = WriteMessage(message, payload);
        var all = to.ToHashSet();
        foreach (var connection in GetConnections(kind))
            if (all.Contains(connection.Account)) accounts.AfterCommit(() => connection.Socket.Send(text));
    }

    /// <summary>Formats a message as JSON. The payload is JSON inside a string, as the protocol demands.</summary>
    public static string WriteMessage(string message, object payload) =>
        MessageJson.Write(new { H = message, C = MessageJson.Write(payload) });

    public static string WriteRefusal(string message, ErrorCode code) =>
        MessageJson.Write(new { H = message, E = $"{(int)code}" });

    /// <summary>
    /// Formats the reply to a message that failed because of an error in the server. The game then shows that nothing
    /// has changed.
    /// </summary>
    public static string WriteFault(string message) => MessageJson.Write(new { H = message, E = "0" });

    /// <summary>
    /// Registers a new connection. The oldest one of the same account is closed if there are too many.
    /// </summary>
    public void Add(ClientConnection connection)
    {
        var others = open.FindAll(one => one.Account == connection.Account && !one.Socket.IsClosed);
        if (others.Count >= ConnectionLimit.MostOfPlayer) others[0].Socket.Close();
        open.Add(connection);
    }

    /// <summary>
    /// Adds a connection to a channel. Older connections of the same account to that channel are closed.
    /// </summary>
    public void JoinChannel(ClientConnection connection, ChannelKind kind, DateTime now)
    {
        connection.Channel = kind;
        foreach (var (key, old) in messageLimits.ToList())
            if (old.CountAt(now) == 0) messageLimits.Remove(key);
        if (!messageLimits.TryGetValue((connection.Account, kind), out var limit))
            messageLimits.Add((connection.Account, kind), limit = ClientConnection.NewSaid());
        connection.Said = limit;
        foreach (var other in open)
            if (other != connection && Same(other, connection)) other.Socket.Close();
    }

    /// <summary>Removes a closed connection.</summary>
    /// <returns>Whether the account has no other connection to the channel.</returns>
    public bool Remove(ClientConnection connection) =>
        open.Remove(connection) && connection.Channel != null && !open.Exists(other => Same(other, connection));

    static bool Same(ClientConnection one, ClientConnection other) =>
        one.Channel == other.Channel && one.Account == other.Account;
}
