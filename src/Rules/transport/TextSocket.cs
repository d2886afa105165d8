using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;

namespace Fablemarch.Rules;

/// <summary>Sends and receives texts over a WebSocket. Texts to send are queued, so the caller doesn't wait.</summary>
/// <param name="mostUnread">
/// Highest number of characters that wait to be sent. If there are more, the other side doesn't read, and the connection is aborted. A single
/// text can be longer.
/// </param>
/// <param name="longest">Highest length of a received text in bytes. A longer text aborts the connection.</param>
public sealed class TextSocket(WebSocket socket, int mostUnread, int longest)
{
    /// <summary>
    /// Memory that each queued text needs besides its letters, as a number of characters. It limits the number of empty texts, too.
    /// </summary>
    const int Overhead = 50;

    readonly Channel<string> unread = Channel.CreateUnbounded<string>();
    readonly byte[] piece = new byte[4096];
    int letters;

    /// <summary>Whether <see cref="Close"/> was called. The caller should ignore texts that still arrive.</summary>
    public bool IsClosed { get; private set; }

    public void Send(string text)
    {
        int size = text.Length + Overhead, all = Interlocked.Add(ref letters, size);
        bool isTooMuch = all > mostUnread && all != size;
        if (isTooMuch || !unread.Writer.TryWrite(text)) Interlocked.Add(ref letters, -size);
        if (isTooMuch && !IsClosed) socket.Abort();
    }

    /// <summary>Closes the connection after all queued texts have been sent.</summary>
    public void Close()
    {
        IsClosed = true;
        unread.Writer.TryComplete();
    }

    /// <summary>Send loop: sends the queued texts until the connection is closed.</summary>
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
            // <see cref="Receive"/> notices the end of the connection, too.
        }
    }

    /// <summary>Waits for the next text.</summary>
    /// <returns>The next text, or null after the connection has ended for any reason.</returns>
    public async Task<string?> Receive()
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
