using System.Text;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>An open WebSocket connection to a game. Over it the server can send messages that the game hasn't asked for.</summary>
sealed class ClientConnection(TextSocket socket, long account)
{
    /// <summary>How much can wait to be sent, in characters, and how long a received message can be, in bytes. The log of a long battle fits.</summary>
    public const int MostUnread = 1 << 22, LongestText = 1 << 20;

    const int MostSaid = 5;

    static readonly TimeSpan breath = TimeSpan.FromSeconds(10);

    public TextSocket Socket => socket;

    /// <summary>ID of the player's account. It follows from the address of the connection, never from a message.</summary>
    public long Account => account;

    /// <summary>Channel that the connection has joined; null before the first message.</summary>
    public ChannelKind? Circle { get; set; }

    /// <summary>Log of the player's battle as far as it has come, for spectators.</summary>
    public StringBuilder Battle { get; } = new();

    /// <summary>ID of the account whose battle the player watches.</summary>
    public long Follows { get; set; }

    /// <summary>The player's search for a party: the class, when a party is found, and when the game last asked.</summary>
    public (int Rank, DateTime Found, DateTime Asked) Search { get; set; }

    /// <summary>Times at which the player last said something on this channel. All connections of the player to the channel share them.</summary>
    public Queue<DateTime> Said { get; set; } = new();

    /// <summary>Sends the next news that the game hasn't asked for. Setting a new timer cancels the one before.</summary>
    public IDisposable? Timer
    {
        get;
        set
        {
            field?.Dispose();
            field = value;
        }
    }

    /// <summary>Counts something that the player says, unless it is the sixth thing in ten seconds. What is refused doesn't count.</summary>
    public bool TryCountMessage(DateTime now)
    {
        ForgetOld(Said, now);
        if (Said.Count == MostSaid) return false;
        Said.Enqueue(now);
        return true;
    }

    /// <summary>Removes what was said more than ten seconds ago, or, after a clock was set back, later than now.</summary>
    public static void ForgetOld(Queue<DateTime> said, DateTime now)
    {
        while (said.TryPeek(out var first) && (first <= now - breath || first > now)) said.Dequeue();
    }
}
