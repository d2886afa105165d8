using System.Net.WebSockets;

namespace Fablemarch.Rules.Tests;

public sealed class TextSocketTests
{
    [Test]
    public void Whoever_does_not_listen_is_cut_off()
    {
        using var deaf = WebSocket.CreateFromStream(new Deaf(), new WebSocketCreationOptions { IsServer = true });
        var socket = new TextSocket(deaf, mostUnread: 256, longest: 100);
        _ = socket.Carry();
        for (int i = 0; i < 256; i++) socket.Send("Hello?");
        Assert.That(deaf.State, Is.EqualTo(WebSocketState.Open));
        for (int i = 0; i < 2; i++) socket.Send("Hello!"); // The first of all may be on its way.
        Assert.That(deaf.State, Is.EqualTo(WebSocketState.Aborted));
    }

    /// <summary>Takes nothing and says nothing.</summary>
    sealed class Deaf : MemoryStream
    {
        readonly TaskCompletionSource never = new();

        public override ValueTask WriteAsync(ReadOnlyMemory<byte> buffer, CancellationToken cancellationToken = default) => new(never.Task);
    }
}
