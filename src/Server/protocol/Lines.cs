using System.Security.Cryptography;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Everybody who listens. It is only used in turns of <see cref="AccountStore.RunTransaction"/>, and what is told in one goes out once it is kept.
/// </summary>
sealed class Lines(AccountStore accounts)
{
    readonly List<ClientConnection> open = [];

    /// <summary>Lets somebody in by a new way, which only he knows. His older lines end.</summary>
    public string Invite(Account account)
    {
        string key = RandomNumberGenerator.GetHexString(32, lowercase: true);
        account.ConnectionKeyHash = TextHash.Of(key);
        End(account.Id);
        return $"{account.Id}-{key}";
    }

    /// <summary>Nobody listens for that account any more.</summary>
    public void End(long account)
    {
        ClientConnection[] old = [.. open.Where(connection => connection.Account == account)];
        accounts.AfterCommit(() => Array.ForEach(old, connection => connection.Socket.Close()));
    }

    /// <returns>Whose way in it is, or 0.</returns>
    public long AccountForKey(string way) =>
        way.Split('-') is [var id, var key] && long.TryParse(id, out long account) && accounts.Find(account)?.ConnectionKeyHash == TextHash.Of(key) ? account : 0;

    /// <summary>All players who listen there, each once.</summary>
    public IEnumerable<long> Listeners(ChannelKind kind) => In(kind).Select(connection => connection.Account).Distinct();

    public IEnumerable<ClientConnection> In(ChannelKind kind) => open.Where(connection => connection.Circle == kind && !connection.Socket.IsClosed);

    /// <summary>Says something to those of them who listen: <c>call.Lines.Tell(Circle.Party,
    /// "ConquestReady", new { nickname, ready }, room.Members)</c></summary>
    public void Send(ChannelKind kind, string message, object payload, params IEnumerable<long> to)
    {
        string text = Envelope(message, payload);
        var all = to.ToHashSet();
        foreach (var connection in In(kind))
            if (all.Contains(connection.Account)) accounts.AfterCommit(() => connection.Socket.Send(text));
    }

    /// <summary>The payload travels as text.</summary>
    public static string Envelope(string message, object payload) => MessageJson.Write(new { H = message, C = MessageJson.Write(payload) });

    public static string Refusal(string message, ErrorCode code) => MessageJson.Write(new { H = message, E = $"{(int)code}" });

    /// <summary>Answer to a message that failed by a fault of the server. The game's text for 0 says that nothing happened.</summary>
    public static string Fault(string message) => MessageJson.Write(new { H = message, E = "0" });

    public void Add(ClientConnection connection) => open.Add(connection);

    /// <summary>Whoever comes back takes the place of himself.</summary>
    public void JoinChannel(ClientConnection connection, ChannelKind kind)
    {
        connection.Circle = kind;
        foreach (var other in open)
            if (other != connection && Same(other, connection)) other.Socket.Close();
    }

    /// <returns>Whether he has no other there.</returns>
    public bool Remove(ClientConnection connection) => open.Remove(connection) && connection.Circle != null && !open.Exists(other => Same(other, connection));

    static bool Same(ClientConnection one, ClientConnection other) => one.Circle == other.Circle && one.Account == other.Account;
}
