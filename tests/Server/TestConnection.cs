using System.Net.WebSockets;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Threading.Channels;

namespace Fablemarch.Server.Tests;

/// <summary>A client of the server's WebSocket.</summary>
sealed class TestConnection : IDisposable
{
    public const string Closed = "the end";

    readonly ClientWebSocket socket = new();

    /// <summary>
    /// Messages that the test hasn't received yet. They are read in the background, because a client that doesn't read
    /// doesn't answer pings, and the server would soon close the connection.
    /// </summary>
    readonly Channel<string> read = Channel.CreateUnbounded<string>();

    int lastNumber;
    readonly Queue<string> unread = []; // Messages until the reply to the first one.

    /// <summary>
    /// Connects and signs in. Waits until the server has replied, because what others say before that doesn't reach the
    /// connection. The reply can still be received.
    /// </summary>
    public static async Task<TestConnection> Open(JsonNode login, string? firstMessage = "NormalConnect")
    {
        var connection = new TestConnection();
        await connection.socket.ConnectAsync(new Uri($"ws://{login["chat_address"]}"), CancellationToken.None);
        _ = connection.ReadAll();
        if (firstMessage == null) return connection;
        await connection.SendMessage(firstMessage, new { });
        string message;
        do connection.unread.Enqueue(message = await connection.Read());
        while (message != Closed && (string?)JsonNode.Parse(message)!["H"] != firstMessage);
        return connection;
    }

    public Task SendMessage(string message, object payload) =>
        SendText(JsonSerializer.Serialize(new { C = payload, H = message }));

    /// <summary>
    /// Sends a message and waits until the server has handled it, which it may also have refused. Skips all messages
    /// that arrive until then.
    /// </summary>
    public async Task SendAndWait(string message, object payload)
    {
        await SendText(JsonSerializer.Serialize(new { C = payload, H = message, N = ++lastNumber }));
        string confirmed = $"\"N\":{lastNumber}}}", reply = "";
        while (reply != Closed && !reply.EndsWith(confirmed, StringComparison.Ordinal)) reply = await Receive();
    }

    public Task SendText(string text) =>
        socket.SendAsync(Encoding.UTF8.GetBytes(text), WebSocketMessageType.Text, true, CancellationToken.None);

    public async Task<string> Receive() => unread.TryDequeue(out string? message) ? message : await Read();

    async Task<string> Read()
    {
        using var timeout = new CancellationTokenSource(TimeSpan.FromSeconds(30)); // Prevents an endless wait.
        return await read.Reader.WaitToReadAsync(timeout.Token) ? await read.Reader.ReadAsync(timeout.Token) : Closed;
    }

    async Task ReadAll()
    {
        byte[] buffer = new byte[1 << 20];
        try
        {
            for (int length = 0; ;)
            {
                var part = await socket.ReceiveAsync(buffer.AsMemory(length), CancellationToken.None);
                if (part.MessageType == WebSocketMessageType.Close) break;
                length += part.Count;
                if (!part.EndOfMessage) continue;
                read.Writer.TryWrite(Encoding.UTF8.GetString(buffer, 0, length));
                length = 0;
            }
        }
        catch (Exception end) when (end is WebSocketException or OperationCanceledException or ObjectDisposedException)
        {
            // The connection is closed.
        }
        read.Writer.Complete();
    }

    /// <summary>Content of the next message with a name, or its error code. Other messages are skipped.</summary>
    public async Task<JsonNode> Receive(string message)
    {
        while (true)
        {
            var reply = JsonNode.Parse(await Receive())!;
            if ((string?)reply["H"] == message) return reply["E"] ?? JsonNode.Parse((string)reply["C"]!)!;
        }
    }

    public void Dispose() => socket.Dispose();
}
