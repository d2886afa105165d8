using System.Net.WebSockets;

namespace Fablemarch.Rules.Tests;

public sealed class TextSocketTests
{
    [Test]
    public void Connection_that_never_reads_is_closed()
    {
        using var deaf = WebSocket.CreateFromStream(new Deaf(), new WebSocketCreationOptions { IsServer = true });
        var socket = new TextSocket(deaf, mostUnread: 256, longest: 100);
        _ = socket.Carry();
        for (int i = 0; i < 256; i++) socket.Send("Hello?");
        Assert.That(deaf.State, Is.EqualTo(WebSocketState.Open));
        for (int i = 0; i < 2; i++) socket.Send("Hello!"); // Two messages, because the first of all may have left the queue already.
        Assert.That(deaf.State, Is.EqualTo(WebSocketState.Aborted));
    }

    /// <summary>A stream whose writes never complete.</summary>
    sealed class Deaf : MemoryStream
    {
        readonly TaskCompletionSource never = new();

        public override ValueTask WriteAsync(ReadOnlyMemory<byte> buffer, CancellationToken cancellationToken = default) => new(never.Task);
    }
}
