using System.Text.Json;
using Fablemarch.Rules;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Primitives;

namespace Fablemarch.Server;

/// <summary>
/// Accepts WebSocket connections, and handles each message in a transaction of its own, like a request.
/// </summary>
sealed class WebSocketEndpoint(AccountStore accounts, RequestContextFactory contexts, TransactionRunner runner,
    RequestQueue queue, BattleLogReader logs)
{
    public const string Address = "/lines";

    /// <summary>
    /// Number of unsent characters above which a client's messages aren't answered, until it has read what was sent
    /// before.
    /// </summary>
    const int MostUnanswered = 1 << 16;

    /// <summary>Time after which the server checks again whether the client has read its messages.</summary>
    static readonly TimeSpan readingPause = TimeSpan.FromMilliseconds(100);

    readonly SharedLimit memory = new(ClientConnection.MostOfAll);

    public async Task Listen(HttpContext context)
    {
        string address = context.Request.Path.Value![Address.Length..].TrimStart('/');
        long account = context.WebSockets.IsWebSocketRequest
            ? accounts.RunTransaction(() => contexts.Connections.AccountForKey(address))
            : 0;
        if (account == 0)
        {
            context.Response.StatusCode = StatusCodes.Status403Forbidden;
            return;
        }
        ConnectionLimit.Keep(context, account);
        using var socket = await context.WebSockets.AcceptWebSocketAsync();
        var connection = new ClientConnection(
            new TextSocket(socket, ClientConnection.MostUnread, ClientConnection.LongestText, memory), account);
        var carrying = connection.Socket.Carry();
        try
        {
            if (accounts.RunTransaction(() => Join(connection, address))) await AnswerAll(connection);
        }
        finally
        {
            connection.Socket.Close();
            await carrying;
            runner.Run("a closed connection", () => Leave(connection));
            connection.Timer = null;
        }
    }

    /// <summary>Answers the messages of a client until its connection ends.</summary>
    async Task AnswerAll(ClientConnection connection)
    {
        while (await connection.Socket.Receive() is { } text && !connection.Socket.IsClosed)
        {
            while (connection.Socket.Unread > MostUnanswered) await Task.Delay(readingPause);
            if (Read(text) is not var (message, fields, number)
                || !MessageRoutes.All.TryGetValue(message, out var route))
                continue; // Without a known name the game couldn't tell what was refused.
            var battle = route.HasLog && fields.TryGetValue("result", out var result)
                ? await logs.Read(connection.Account, result.ToString())
                : null;
            await queue.Run(connection.Account, () => Answer(connection, message, number, route, fields, battle));
        }
    }

    /// <summary>Finds the connection of a player to a channel; null if there is none.</summary>
    internal TextSocket? FindSocket(ChannelKind channel, string nickname) => accounts.RunTransaction(() =>
    {
        long? player = accounts.ByNickname(nickname)?.Id;
        return contexts.Connections.GetConnections(channel).FirstOrDefault(one => one.Account == player)?.Socket;
    });

    /// <summary>
    /// Registers a new connection. Returns false if the player has signed in again meanwhile, which makes its address
    /// invalid.
    /// </summary>
    bool Join(ClientConnection connection, string address)
    {
        if (contexts.Connections.AccountForKey(address) == 0) return false;
        contexts.Connections.Add(connection);
        return true;
    }

    void Leave(ClientConnection connection)
    {
        if (contexts.Connections.Remove(connection)
            && MessageRoutes.Closed.TryGetValue(connection.Channel!.Value, out var handleClosed))
        {
            handleClosed(contexts.Create(FormCollection.Empty, connection: connection));
        }
    }

    /// <param name="number">See <see cref="Read"/>.</param>
    void Answer(ClientConnection connection, string message, int? number, MessageRoute route, IFormCollection fields,
        BattleLog? battle)
    {
        runner.Run(message, () =>
        {
            var requestContext = contexts.Create(fields, connection: connection, battle: battle);
            if (route.IsFirst) contexts.Connections.JoinChannel(connection, route.Channel);
            if (connection.Channel != route.Channel) throw new RequestRefusedException(ErrorCode.NotConnected);
            if (number is { } sent)
            {
                var handled = requestContext.Account.LastMessages;
                int last = handled.GetValueOrDefault(route.Channel);
                if (route.IsFirst)
                {
                    // These replies are older than what the game gets now, so they come first. The account may have
                    // changed since.
                    foreach (string missed in connection.Replies.GetAfter(sent))
                    {
                        accounts.AfterCommit(() => connection.Socket.Send(missed));
                        requestContext.TellAll(withTotals: true);
                    }
                    number = last;
                }
                else if (connection.Replies.Find(sent) is var before && (before != null || sent <= last))
                {
                    accounts.AfterCommit(() =>
                        connection.Socket.Send(before ?? ClientConnections.WriteConfirmation(sent)));
                    return;
                }
                else handled[route.Channel] = sent;
            }
            if (route.Answer(requestContext) is { } reply)
            {
                string answer =
                    ClientConnections.WriteMessage(message, requestContext.WithAccountChanges(reply), number);
                accounts.AfterCommit(() => Reply(answer));
            }
            else if (number is { } confirmed)
                accounts.AfterCommit(() => connection.Socket.Send(ClientConnections.WriteConfirmation(confirmed)));
        }, exception => Refuse(exception.Code), () => Refuse(ErrorCode.None), connection.Account);

        void Refuse(ErrorCode code) =>
            Reply(ClientConnections.WriteRefusal(message, code, route.IsFirst ? null : number));

        void Reply(string text)
        {
            if (number is { } answered && !route.IsFirst) connection.Replies.Add(answered, text);
            connection.Socket.Send(text);
        }
    }

    /// <summary>
    /// Parses a message. The members of "C" become fields, so that <see cref="RequestContext"/> can read them like
    /// those of a request.
    /// </summary>
    /// <returns>
    /// The number is null if the game doesn't repeat the message. In a message that joins a channel, it is that of the
    /// last message whose reply the game has received.
    /// </returns>
    static (string Message, IFormCollection Fields, int? Number)? Read(string text)
    {
        try
        {
            using var envelope = JsonDocument.Parse(text);
            string? message = envelope.RootElement.GetProperty("H").GetString();
            var fields = new Dictionary<string, StringValues>();
            if (envelope.RootElement.TryGetProperty("C", out var payload))
                foreach (var member in payload.EnumerateObject()) fields[member.Name] = member.Value.ToString();
            int? number = envelope.RootElement.TryGetProperty("N", out var counted) ? counted.GetInt32() : null;
            return message == null ? null : (message, new FormCollection(fields), number);
        }
        catch (Exception fault) when (fault is JsonException or KeyNotFoundException or InvalidOperationException
            or FormatException)
        {
            return null;
        }
    }
}
