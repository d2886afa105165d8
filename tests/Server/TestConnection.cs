using System.Net.WebSockets;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Fablemarch.Server.Tests;

/// <summary>A client of the server's WebSocket.</summary>
sealed class TestConnection : IDisposable
{
    public const string Closed = "the end";

    readonly ClientWebSocket line = new();
    readonly byte[] text = new byte[1 << 20];

    /// <summary>Connects and signs in.</summary>
    public static async Task<TestConnection> Open(JsonNode login, string? first = "NormalConnect")
    {
        var ear = new TestConnection();
        await ear.line.ConnectAsync(new Uri($"ws://{login["chat_address"]}"), CancellationToken.None);
        if (first != null) await ear.SendMessage(first, new { });
        return ear;
    }

    public Task SendMessage(string message, object payload) => SendText(JsonSerializer.Serialize(new { C = payload, H = message }));

    public Task SendText(string words) => line.SendAsync(Encoding.UTF8.GetBytes(words), WebSocketMessageType.Text, true, CancellationToken.None);

    public async Task<string> Receive()
    {
        using var patience = new CancellationTokenSource(TimeSpan.FromSeconds(30)); // Prevents an endless wait.
        try
        {
            int length = 0;
            while (true)
            {
                var part = await line.ReceiveAsync(text.AsMemory(length), patience.Token);
                if (part.MessageType == WebSocketMessageType.Close) return Closed;
                length += part.Count;
                if (part.EndOfMessage) return Encoding.UTF8.GetString(text, 0, length);
            }
        }
        catch (WebSocketException)
        {
            return Closed;
        }
    }

    /// <summary>Content of the next message with a name, or its error code. Other messages are skipped.</summary>
    public async Task<JsonNode> Receive(string message)
    {
        while (true)
        {
            var heard = JsonNode.Parse(await Receive())!;
            if ((string?)heard["H"] == message) return heard["E"] ?? JsonNode.Parse((string)heard["C"]!)!;
        }
    }

    public void Dispose() => line.Dispose();
}
