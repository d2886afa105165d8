using System.Collections.Concurrent;
using System.Text.Json;
using Fablemarch.Rules;
using Fablemarch.Server;
using Microsoft.Data.Sqlite;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// A proxy in front of the server that replies late. The delay is game time, so the same steps always give the same
/// course. It also records what each request has changed in the player's account. Usually no WebSocket opens
/// through it, because messages would arrive at another moment in each run.
/// </summary>
sealed class SlowServer : IAsyncDisposable
{
    readonly FakeServer proxy = new();
    readonly SqliteConnection accounts;
    readonly string nickname;
    /// <summary>
    /// The account before the request that is being answered, and the fields of this request. Each has its own value,
    /// because the game repeats a request while an earlier attempt is still open.
    /// </summary>
    readonly AsyncLocal<(Account Before, string Fields)> current = new();

    (string State, Account Account)? last;
    volatile bool isUnanswered;
    volatile LineFault nextFault;
    string? lastReply;

    /// <param name="path">The server's file with the accounts.</param>
    /// <param name="opensSockets">Whether the game can open WebSockets, which then lead to the server.</param>
    public SlowServer(Uri server, string path, string nickname, bool opensSockets = false)
    {
        this.nickname = nickname;
        proxy.Line = Line = new(ChooseFault);
        accounts = BackedUpDatabaseFile.Connect(path);
        (proxy.ForwardTo, proxy.KeepsHost) = (server, !opensSockets);
        proxy.CreateReply = (_, body) =>
        {
            current.Value = (ReadAccount(), body);
            return null;
        };
        proxy.ChangeReply = (path, reply) =>
        {
            lock (proxy.Requests) proxy.Requests.Clear(); // They contain the logs of whole battles.
            if (path.EndsWith("version.json", StringComparison.Ordinal))
                return reply.Replace(server.AbsoluteUri, proxy.Address, StringComparison.Ordinal);
            if (!path.StartsWith("/Game/", StringComparison.Ordinal)) return reply;
            var (before, fields) = current.Value;
            // To a repeated request, the server gives the same reply again.
            string exchange = path + fields + reply;
            if (Interlocked.Exchange(ref lastReply, exchange) != exchange)
                Exchanges.Enqueue(new(path["/Game/".Length..], fields, reply, before, ReadAccount()));
            return reply;
        };
    }

    /// <param name="Fields">The fields of the form that the game sent.</param>
    /// <param name="Before">The account before the request.</param>
    public sealed record Exchange(string Name, string Fields, string Reply, Account Before, Account After);

    public string Address => proxy.Address;

    public BadLine Line { get; }

    /// <summary>The answered requests in their order. The game may not have received the last reply yet.</summary>
    public ConcurrentQueue<Exchange> Exchanges { get; } = [];

    /// <summary>Whether no request reaches the server.</summary>
    public bool IsAway { get; set; }

    /// <summary>Whether all requests are answered, also those that the game has to repeat.</summary>
    public bool IsIdle => Line.IsIdle && !isUnanswered;

    /// <summary>Disturbs the next request.</summary>
    public void Disturb(LineFault fault) => nextFault = fault;

    /// <summary>The account as the server has stored it.</summary>
    public Account ReadAccount()
    {
        lock (accounts)
        {
            using var command = accounts.CreateCommand();
            command.CommandText = "SELECT state FROM account WHERE nickname = $nickname";
            command.Parameters.AddWithValue("nickname", nickname);
            string state = (string)command.ExecuteScalar()!;
            if (last?.State != state) last = (state, JsonSerializer.Deserialize<Account>(state)!);
            return last.Value.Account;
        }
    }

    /// <summary>All clans or parties, which the server stores in one table each.</summary>
    public List<T> ReadShared<T>(string table)
    {
        lock (accounts)
        {
            using var command = accounts.Command($"SELECT state FROM {table}");
            return command.Rows(static row => JsonSerializer.Deserialize<T>(row.GetString(0))!);
        }
    }

    /// <summary>Kinds of the letters in the player's mail.</summary>
    public List<RewardPlace> ReadLetterKinds()
    {
        lock (accounts)
        {
            using var command = accounts.Command(
                "SELECT state FROM letter WHERE account = (SELECT id FROM account WHERE nickname = $nickname)",
                ("nickname", nickname));
            return command.Rows(static row => JsonSerializer.Deserialize<MessageData>(row.GetString(0))!)
                .ConvertAll(static letter => (RewardPlace)letter.kind);
        }
    }

    public async ValueTask DisposeAsync()
    {
        await proxy.DisposeAsync();
        accounts.Dispose();
    }

    LineFault ChooseFault(string path, string number)
    {
        if (!path.StartsWith("/Game/", StringComparison.Ordinal)) return LineFault.None;
        var fault = IsAway ? LineFault.Undelivered : nextFault;
        nextFault = LineFault.None;
        isUnanswered = fault != LineFault.None;
        return isUnanswered ? fault : Line.Delay > 0 ? LineFault.LateReply : LineFault.None;
    }
}
