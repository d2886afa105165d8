using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;

namespace Fablemarch.Rules;

/// <summary>Sends and receives texts over a WebSocket. Texts to send are queued, so the caller doesn't wait.</summary>
/// <param name="mostUnread">
/// Highest number of characters that wait to be sent. If there are more, the other side doesn't read, and the
/// connection is aborted. A single text can be longer.
/// </param>
/// <param name="longest">Highest length of a received text in bytes. A longer text aborts the connection.</param>
/// <param name="shared">
/// Limits what all connections of a server keep in memory: texts that wait to be sent, and texts of which only a part
/// has arrived. Null: no limit.
/// </param>
public sealed class TextSocket(WebSocket socket, int mostUnread, int longest, SharedLimit? shared = null)
{
    /// <summary>
    /// Memory that each queued text needs besides its letters, as a number of characters. It limits the number of empty
    /// texts, too.
    /// </summary>
    const int Overhead = 50;

    readonly Channel<string> unread = Channel.CreateUnbounded<string>();
    readonly Encoder encoder = Encoding.UTF8.GetEncoder();
    readonly byte[] piece = new byte[4096], outgoing = new byte[4096];
    int letters, queued, received, handled;

    /// <summary>Whether <see cref="Close"/> was called. The caller should ignore texts that still arrive.</summary>
    public bool IsClosed { get; private set; }

    /// <summary>Number of characters that wait to be sent.</summary>
    public int Unread => Volatile.Read(ref letters);

    /// <summary>Number of texts that were passed to <see cref="Send"/>.</summary>
    public int Sent => Volatile.Read(ref queued);

    /// <summary>Number of received texts after which the caller already waits for the next one.</summary>
    public int Handled => Volatile.Read(ref handled);

    public void Send(string text)
    {
        int size = text.Length + Overhead;
        int waiting = Count(size);
        Interlocked.Increment(ref queued);
        bool isOnlyText = waiting == size;
        bool isOverOwnLimit = waiting > mostUnread && !isOnlyText;
        bool isOverSharedLimit = waiting > shared?.Free;
        if (isOverOwnLimit || isOverSharedLimit)
        {
            Count(-size);
            if (!IsClosed) socket.Abort();
        }
        else if (!unread.Writer.TryWrite(text)) Count(-size); // The connection is closed.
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
                try
                {
                    await Write(text);
                }
                finally
                {
                    Count(-text.Length - Overhead);
                }
            }
            await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, CancellationToken.None);
        }
        catch (Exception fault) when (IsEnd(fault))
        {
            // <see cref="Receive"/> notices the end of the connection, too.
        }
        unread.Writer.TryComplete();
        while (unread.Reader.TryRead(out string? unsent)) Count(-unsent.Length - Overhead);
    }

    /// <summary>Waits for the next text.</summary>
    /// <returns>The next text, or null after the connection has ended for any reason.</returns>
    public async Task<string?> Receive()
    {
        int bytes = 0;
        Volatile.Write(ref handled, received);
        try
        {
            using var whole = new MemoryStream();
            while (true)
            {
                var part = await socket.ReceiveAsync(piece.AsMemory(), CancellationToken.None);
                if (part.MessageType == WebSocketMessageType.Close) return null;
                whole.Write(piece, 0, part.Count);
                bytes += part.Count;
                shared?.Add(part.Count);
                if (whole.Length > longest || whole.Length > shared?.Free)
                {
                    socket.Abort();
                    return null;
                }
                if (!part.EndOfMessage) continue;
                received++;
                return Encoding.UTF8.GetString(whole.GetBuffer(), 0, (int)whole.Length);
            }
        }
        catch (Exception fault) when (IsEnd(fault))
        {
            return null;
        }
        finally
        {
            shared?.Add(-bytes);
        }
    }

    /// <summary>
    /// Sends a text in small pieces. Sent as a whole, a long text would need several times its memory until the other
    /// side reads it.
    /// </summary>
    async Task Write(string text)
    {
        bool isWhole = false;
        for (int sent = 0; !isWhole;)
        {
            encoder.Convert(text.AsSpan(sent), outgoing, flush: true, out int converted, out int bytes, out isWhole);
            sent += converted;
            await socket.SendAsync(outgoing.AsMemory(0, bytes), WebSocketMessageType.Text, endOfMessage: isWhole,
                CancellationToken.None);
        }
    }

    int Count(int size)
    {
        shared?.Add(size);
        return Interlocked.Add(ref letters, size);
    }

    static bool IsEnd(Exception fault) =>
        fault is WebSocketException or IOException or OperationCanceledException or ObjectDisposedException
            or InvalidOperationException;
}
