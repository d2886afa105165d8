using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;

namespace Fablemarch.Rules;

/// <summary>Texts that go both ways over one open websocket. Sending waits for nobody.</summary>
/// <param name="mostUnread">In letters. With more than that on their way, the other side doesn't listen: it is cut off. A single text may be longer.</param>
/// <param name="longest">In bytes. A longer text ends the connection.</param>
public sealed class TextSocket(WebSocket socket, int mostUnread, int longest)
{
    /// <summary>What a text takes beside its letters, in letters: many empty ones fill the memory, too.</summary>
    const int Overhead = 50;

    readonly Channel<string> unread = Channel.CreateUnbounded<string>();
    readonly byte[] piece = new byte[4096];
    int letters;

    /// <summary>It was closed from here: what still comes counts no more.</summary>
    public bool IsClosed { get; private set; }

    public void Send(string text)
    {
        int size = text.Length + Overhead, all = Interlocked.Add(ref letters, size);
        bool isTooMuch = all > mostUnread && all != size;
        if (isTooMuch || !unread.Writer.TryWrite(text)) Interlocked.Add(ref letters, -size);
        if (isTooMuch && !IsClosed) socket.Abort();
    }

    /// <summary>Ends it once everything is read.</summary>
    public void Close()
    {
        IsClosed = true;
        unread.Writer.TryComplete();
    }

    /// <summary>Carries what is sent, until it is closed.</summary>
    public async Task Carry()
    {
        try
        {
            await foreach (string text in unread.Reader.ReadAllAsync())
            {
                await socket.SendAsync(Encoding.UTF8.GetBytes(text), WebSocketMessageType.Text, endOfMessage: true, CancellationToken.None);
                Interlocked.Add(ref letters, -text.Length - Overhead);
            }
            await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, CancellationToken.None);
        }
        catch (Exception fault) when (IsEnd(fault))
        {
            // Whoever hears finds the same.
        }
    }

    /// <returns>The next text; none once the connection has ended, in whatever way.</returns>
    public async Task<string?> Hear()
    {
        try
        {
            using var whole = new MemoryStream();
            while (true)
            {
                var part = await socket.ReceiveAsync(piece.AsMemory(), CancellationToken.None);
                if (part.MessageType == WebSocketMessageType.Close) return null;
                whole.Write(piece, 0, part.Count);
                if (whole.Length > longest)
                {
                    socket.Abort();
                    return null;
                }
                if (part.EndOfMessage) return Encoding.UTF8.GetString(whole.GetBuffer(), 0, (int)whole.Length);
            }
        }
        catch (Exception fault) when (IsEnd(fault))
        {
            return null;
        }
    }

    static bool IsEnd(Exception fault) =>
        fault is WebSocketException or IOException or OperationCanceledException or ObjectDisposedException or InvalidOperationException;
}
