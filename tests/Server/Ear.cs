/*
 * Holds a WebSocket connection to the chat, whose address comes from a login reply. Messages are
 * JSON with a name in H and a payload in C; Hear puts the parts of one message together, and its
 * overload waits for a given name.
 */
using System.Net.WebSockets;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Fablemarch.Server.Tests;

/// <summary>Somebody's open line.</summary>
sealed class Ear : IDisposable
{
    public const string End = "the end";

    readonly ClientWebSocket line = new();
    /// <summary>
    /// Filled from the start by each call of Hear, so only one call may run at a time.
    /// </summary>
    readonly byte[] text = new byte[1 << 20];

    /// <summary>Connects, and logs in by that message.</summary>
    public static async Task<Ear> Open(JsonNode login, string? first = "NormalConnect")
    {
        var ear = new Ear();
        await ear.line.ConnectAsync(new Uri($"ws://{login["chat_address"]}"), CancellationToken.None);
        if (first != null) await ear.Say(first, new { });
        return ear;
    }

    public Task Say(string message, object payload) => Send(JsonSerializer.Serialize(new { C = payload, H = message }));

    public Task Send(string words) => line.SendAsync(Encoding.UTF8.GetBytes(words), WebSocketMessageType.Text, true, CancellationToken.None);

    /// <summary>
    /// A closed and a broken connection both give End. Thirty seconds of silence throw instead, and
    /// so fail the test.
    /// </summary>
    public async Task<string> Hear()
    {
        using var patience = new CancellationTokenSource(TimeSpan.FromSeconds(30)); // Only ends a hang.
        try
        {
            int length = 0;
            while (true)
            {
                var part = await line.ReceiveAsync(text.AsMemory(length), patience.Token);
                if (part.MessageType == WebSocketMessageType.Close) return End;
                length += part.Count;
                if (part.EndOfMessage) return Encoding.UTF8.GetString(text, 0, length);
            }
        }
        catch (WebSocketException)
        {
            return End;
        }
    }

    /// <summary>The payload of the next message of that name, or why there is none.</summary>
    public async Task<JsonNode> Hear(string message)
    {
        while (true)
        {
            // End is no JSON, so a lost connection throws here instead of waiting on.
            var heard = JsonNode.Parse(await Hear())!;
            // A received payload is text that contains JSON and is parsed a second time. Messages
            // of other names are dropped.
            if ((string?)heard["H"] == message) return heard["E"] ?? JsonNode.Parse((string)heard["C"]!)!;
        }
    }

    public void Dispose() => line.Dispose();
}
