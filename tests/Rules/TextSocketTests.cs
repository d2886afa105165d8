/*
 * Checks how TextSocket queues texts, limits what waits for a slow reader and sends long texts.
 * Send puts a text in the queue, and Carry writes the queue to the connection until it is closed
 * or aborted. Two tests use the stream Deaf, on which a write never ends, so that the queue must
 * grow to its limit. The third writes to memory and reads the same bytes back with a second
 * socket.
 */
using System.Net.WebSockets;

namespace Fablemarch.Rules.Tests;

public sealed class TextSocketTests
{
    [TestCase("Hello?", 256)]
    [TestCase("A whole battle, which takes as much room as a thousand short lines", 100)]
    public void Whoever_does_not_listen_is_cut_off_by_what_waits_for_him(string text, int most)
    {
        using var deaf = WebSocket.CreateFromStream(new Deaf(), new WebSocketCreationOptions { IsServer = true });
        // A waiting text counts as its length and 50 more, so the limit has room for exactly the
        // given number: 256 * (6 + 50) = 14,336 for the first case.
        var socket = new TextSocket(deaf, mostUnread: most * (text.Length + 50), longest: 100);
        // The task can't be awaited here, since its first write hangs.
        _ = socket.Carry();
        for (int i = 0; i < most; i++) socket.Send(text);
        Assert.That(deaf.State, Is.EqualTo(WebSocketState.Open));
        for (int i = 0; i < 2; i++) socket.Send(text); // The first of all may be on its way.
        Assert.That(deaf.State, Is.EqualTo(WebSocketState.Aborted));
    }

    [Test]
    public void Connections_that_do_not_read_share_the_memory_and_free_it_at_their_end()
    {
        // This is room for 100 texts of ten characters, which count as 60 each. The limit of a
        // single socket is far higher, so the shared one decides.
        var memory = new SharedLimit(100 * 60);
        WebSocket[] deaf = [.. Enumerable.Range(0, 9)
            .Select(_ => WebSocket.CreateFromStream(new Deaf(), new WebSocketCreationOptions { IsServer = true }))];
        TextSocket[] all = [.. deaf.Select(one => new TextSocket(one, mostUnread: 1 << 20, longest: 100, memory))];
        // Nothing is carried yet, so the texts stay in the queues. In the end the nine sockets
        // hold 90 texts together and 600 of 6000 are free.
        for (int i = 0; i < 200; i++)
            foreach (var socket in all) socket.Send("ten chars!");
        Assert.That((memory.Free, deaf.Count(one => one.State == WebSocketState.Aborted)), Is.EqualTo((10 * 60, 9)),
            "each has a tenth, and so have others");
        // Carry ends at once for an aborted connection, and only then is the memory of its queue
        // given back.
        foreach (var socket in all) socket.Carry().Wait();
        Assert.That(memory.Free, Is.EqualTo(100 * 60));
    }

    [Test]
    public async Task Long_text_arrives_whole()
    {
        // The characters after each number take 2, 3 and 4 bytes in UTF-8. With numbers of
        // changing length between them, they can fall on any border between two pieces of the
        // text, which has 37,890 bytes.
        string text = string.Concat(Enumerable.Range(0, 3000).Select(i => $"{i}é灯🙂"));
        using var wire = new MemoryStream();
        using (var here = WebSocket.CreateFromStream(wire, new WebSocketCreationOptions { IsServer = true }))
        {
            // Both limits are 1, yet the text is sent: a single text may exceed them, and the
            // length matters only to the receiver below.
            var socket = new TextSocket(here, mostUnread: 1, longest: 1);
            socket.Send(text);
            // Close comes before Carry, so that Carry ends after it has sent what waits.
            socket.Close();
            await socket.Carry();
            wire.Position = 0;
            using var there = WebSocket.CreateFromStream(wire, new WebSocketCreationOptions());
            Assert.That(await new TextSocket(there, mostUnread: 1, longest: 1 << 20).Receive(), Is.EqualTo(text));
        }
    }

    /// <summary>A stream whose writes never complete.</summary>
    sealed class Deaf : MemoryStream
    {
        readonly TaskCompletionSource never = new();

        public override ValueTask WriteAsync(ReadOnlyMemory<byte> buffer,
            CancellationToken cancellationToken = default) => new(never.Task);
    }
}
