using System.Net.WebSockets;

namespace Fablemarch.Rules.Tests;

public sealed class TextSocketTests
{
    [TestCase("Hello?", 256)]
    [TestCase("A whole battle, which takes as much room as a thousand short lines", 100)]
    public void Whoever_does_not_listen_is_cut_off_by_what_waits_for_him(string text, int most)
    {
        using var deaf = WebSocket.CreateFromStream(new Deaf(), new WebSocketCreationOptions { IsServer = true });
        var socket = new TextSocket(deaf, mostUnread: most * (text.Length + 50), longest: 100);
        _ = socket.Carry();
        for (int i = 0; i < most; i++) socket.Send(text);
        Assert.That(deaf.State, Is.EqualTo(WebSocketState.Open));
        for (int i = 0; i < 2; i++) socket.Send(text); // The first of all may be on its way.
        Assert.That(deaf.State, Is.EqualTo(WebSocketState.Aborted));
    }

    /// <summary>A stream whose writes never complete.</summary>
    sealed class Deaf : MemoryStream
    {
        readonly TaskCompletionSource never = new();

        public override ValueTask WriteAsync(ReadOnlyMemory<byte> buffer, CancellationToken cancellationToken = default) => new(never.Task);
    }
}
