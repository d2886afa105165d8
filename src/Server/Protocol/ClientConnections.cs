using System.Security.Cryptography;
using System.Text.Json.Serialization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// All open WebSocket connections. Use this only inside <see cref="AccountStore.RunTransaction"/>: messages are sent
/// after the transaction was saved.
/// </summary>
sealed class ClientConnections(AccountStore accounts)
{
    /// <summary>
    /// Highest number of changes within <see cref="changePeriod"/> of which a player's actions can notify others.
    /// </summary>
    const int MostChanges = 20;

    static readonly TimeSpan changePeriod = TimeSpan.FromSeconds(10);

    readonly List<ClientConnection> open = [];

    /// <summary>
    /// The open connections of each account, oldest first. PERF: with thousands of players, each message to a few of
    /// them would look through all connections.
    /// </summary>
    readonly Dictionary<long, List<ClientConnection>> byAccount = [];

    /// <summary>
    /// Limits for messages by account and channel, see <see cref="ClientConnection.Said"/>. They are kept here so that
    /// reconnecting doesn't reset them.
    /// </summary>
    readonly RecentCache<RateLimit> messageLimits = new(ActiveSessions.Capacity);

    /// <summary>Limits for changes by account, see <see cref="TryCountChange"/>.</summary>
    readonly RecentCache<RateLimit> changeLimits = new(ActiveSessions.Capacity);

    /// <summary>Replies to the last messages of each login and channel, see <see cref="MessageReplies"/>.</summary>
    readonly RecentCache<MessageReplies> replies = new(ActiveSessions.Capacity);

    /// <summary>
    /// Creates a secret address for the WebSocket connections of an account, and closes its older connections.
    /// </summary>
    public string CreateAddress(Account account)
    {
        string key = RandomNumberGenerator.GetHexString(32, lowercase: true);
        account.ConnectionKeyHash = TextHash.Compute(key);
        account.LastMessages.Clear(); // The game begins to count anew.
        CloseAll(account.Id);
        return $"{account.Id}-{key}";
    }

    /// <summary>Closes all connections of an account.</summary>
    public void CloseAll(long account)
    {
        ClientConnection[] old = [.. GetConnections(account)];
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
        open.Where(connection => IsIn(connection, kind));

    public bool IsConnected(ChannelKind kind, long account) =>
        GetConnections(account).Exists(connection => IsIn(connection, kind));

    /// <summary>
    /// Sends a message to those of the given accounts that are connected to the channel:
    /// <c>context.Connections.Send(ChannelKind.Party, "ConquestReady", new { nickname, ready }, members)</c>
    /// </summary>
    public void Send(ChannelKind kind, string message, object payload, params IEnumerable<long> to)
    {
        string text = WriteMessage(message, payload);
        foreach (long account in to.Distinct())
            foreach (var connection in GetConnections(account))
                if (IsIn(connection, kind)) accounts.AfterCommit(() => connection.Socket.Send(text));
    }

    /// <summary>
    /// Counts a change of which others are notified, such as that a player is ready. Returns false if the player has
    /// made too many in the last seconds: a modified game could otherwise keep the games of others busy.
    /// </summary>
    public bool TryCountChange(long account, DateTime now) =>
        changeLimits.GetOrAdd($"{account}", static () => new(MostChanges, changePeriod)).TryCount(now);

    /// <summary>Formats a message as JSON. The payload is JSON inside a string, as the protocol demands.</summary>
    /// <param name="number">Number of the game's message that this one answers; null for none.</param>
    public static string WriteMessage(string message, object payload, int? number = null) =>
        MessageJson.Write(new Envelope(message, MessageJson.Write(payload), null, number));

    /// <summary>
    /// Formats the reply to a refused message. With <see cref="ErrorCode.None"/>, it failed because of an error in the
    /// server, and the game shows that nothing has changed.
    /// </summary>
    public static string WriteRefusal(string message, ErrorCode code, int? number) =>
        MessageJson.Write(new Envelope(message, null, $"{(int)code}", number));

    /// <summary>Formats the confirmation of a message that has no reply.</summary>
    public static string WriteConfirmation(int number) => MessageJson.Write(new Envelope(null, null, null, number));

    /// <summary>
    /// Registers a new connection. The oldest one of the same account is closed if there are too many.
    /// </summary>
    public void Add(ClientConnection connection)
    {
        if (!byAccount.TryGetValue(connection.Account, out var own)) byAccount.Add(connection.Account, own = []);
        var others = own.FindAll(one => !one.Socket.IsClosed);
        if (others.Count >= ConnectionLimit.MostOfPlayer) others[0].Socket.Close();
        own.Add(connection);
        open.Add(connection);
    }

    /// <summary>
    /// Adds a connection to a channel. Older connections of the same account to that channel are closed.
    /// </summary>
    public void JoinChannel(ClientConnection connection, ChannelKind kind)
    {
        connection.Channel = kind;
        connection.Said = messageLimits.GetOrAdd($"{connection.Account} {kind}", ClientConnection.NewSaid);
        string login = accounts.Get(connection.Account).ConnectionKeyHash;
        connection.Replies = replies.GetOrAdd($"{login} {kind}", static () => new());
        foreach (var other in GetConnections(connection.Account))
            if (other != connection && other.Channel == kind) other.Socket.Close();
    }

    /// <summary>Removes a closed connection.</summary>
    /// <returns>Whether the account has no other connection to the channel.</returns>
    public bool Remove(ClientConnection connection)
    {
        if (!open.Remove(connection)) return false;
        var others = GetConnections(connection.Account);
        others.Remove(connection);
        if (others.Count == 0) byAccount.Remove(connection.Account);
        return connection.Channel != null && !others.Exists(other => other.Channel == connection.Channel);
    }

    List<ClientConnection> GetConnections(long account) => byAccount.GetValueOrDefault(account) ?? [];

    static bool IsIn(ClientConnection connection, ChannelKind kind) =>
        connection.Channel == kind && !connection.Socket.IsClosed;

    /// <summary>
    /// A message to a game: name, payload, error code, and the number of the game's message that it confirms. Members
    /// that are null aren't sent.
    /// </summary>
    sealed record Envelope(
        [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] string? H,
        [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] string? C,
        [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] string? E,
        [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] int? N);
}
