/*
 * Checks the chat over real web sockets: who hears a message, which login may listen, and what
 * ends a connection. A test logs in over HTTP, connects to the address in that reply and must send
 * NormalConnect before it may chat. The helpers at the end wrap these steps and turn a closed or
 * broken connection into the text "the end".
 */
using System.Net.WebSockets;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Fablemarch.Server.Tests;

public sealed class LineTests : KeptBed
{
    [Test]
    public async Task What_one_says_all_hear_and_the_way_in_tells_who_he_is()
    {
        using var other = new Player(Server, "there");
        using var there = await Listen(other.Begin("Momo"));
        using var here = await Listen(Again());
        // The sender claims to be Momo, but the line must arrive under the name of his login,
        // Aladdin.
        await Say(here, "NormalChat", new { msg = "\"Hé\" <b> 灯", nickname = "Momo" });
        foreach (var line in new[] { here, there })
        {
            string text = await Hear(line);
            Assert.That(text, Does.Contain("灯"));
            // The content is JSON text inside a JSON message, so it has to be parsed twice.
            var said = JsonNode.Parse((string)JsonNode.Parse(text)!["C"]!)!;
            Assert.That(((string?)said["msg"], (string?)said["nickname"]), Is.EqualTo(("\"Hé\" <b> 灯", "Aladdin")));
        }
    }

    [Test]
    public async Task Only_the_last_login_listens_also_after_the_server_was_away()
    {
        var first = Again();
        using var old = await Listen(first);
        var second = Again();
        Assert.That(async () => await Hear(old), Is.EqualTo("the end"));
        Assert.That(() => Listen(first), Throws.InstanceOf<WebSocketException>());
        Player.Dispose();
        int port = Server.Address.Port;
        await Server.DisposeAsync();
        // The same port again, because the address in the second login still points there.
        await Serve(port);
        using var _ = await Listen(second);
    }

    [Test]
    public async Task Who_has_not_logged_in_is_asked_to_and_nonsense_ends_nothing()
    {
        using var line = await Connect(Again());
        // None of these may be answered. A reply to any would be heard below in place of the
        // refusal or the connect reply.
        foreach (string nonsense in new[] { "", "[]", "{}", "{\"H\":7}", "{\"H\":\"Nobody\"}", "{\"H\":\"NormalChat\",\"C\":[1]}", "null" }) await Send(line, nonsense);
        await Say(line, "NormalChat", new { msg = "Hello?" });
        Assert.That(await Hear(line), Is.EqualTo("""{"H":"NormalChat","E":"168"}"""));
        await Say(line, "NormalConnect", new { });
        Assert.That(await Hear(line), Does.StartWith("""{"H":"NormalConnect","C":"{"""));
        // One character over the limit closes the connection.
        await Send(line, new string('x', Line.LongestText + 1));
        Assert.That(await Hear(line), Is.EqualTo("the end"));
    }

    /// <summary>The same player logs in once more.</summary>
    JsonNode Again() => Player.Return(Known().Guest);

    static async Task<ClientWebSocket> Connect(JsonNode login)
    {
        var line = new ClientWebSocket();
        await line.ConnectAsync(new Uri($"ws://{login["chat_address"]}"), CancellationToken.None);
        return line;
    }

    static async Task<ClientWebSocket> Listen(JsonNode login)
    {
        var line = await Connect(login);
        await Say(line, "NormalConnect", new { });
        // Takes the reply to NormalConnect off the line, so that the next Hear gets a chat
        // message. Hear swallows socket errors, so a refused login shows only when connecting or
        // sending throws.
        await Hear(line);
        return line;
    }

    static Task Say(ClientWebSocket line, string message, object payload) => Send(line, JsonSerializer.Serialize(new { C = payload, H = message }));

    static Task Send(ClientWebSocket line, string text) => line.SendAsync(Encoding.UTF8.GetBytes(text), WebSocketMessageType.Text, true, CancellationToken.None);

    static async Task<string> Hear(ClientWebSocket line)
    {
        byte[] text = new byte[1 << 16];
        try
        {
            var heard = await line.ReceiveAsync(text, CancellationToken.None);
            return heard.MessageType == WebSocketMessageType.Close ? "the end" : Encoding.UTF8.GetString(text, 0, heard.Count);
        }
        catch (WebSocketException)
        {
            return "the end";
        }
    }
}
