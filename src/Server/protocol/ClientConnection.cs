using System.Text;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>One open connection to a game, by which the server can speak first.</summary>
sealed class ClientConnection(TextSocket socket, long account)
{
    /// <summary>The log of a long fight has room. In letters, and in bytes.</summary>
    public const int MostUnread = 1 << 22, LongestText = 1 << 20;

    const int MostSaid = 5;

    static readonly TimeSpan breath = TimeSpan.FromSeconds(10);

    public TextSocket Socket => socket;

    /// <summary>Whose game it is: the way in has told, no message can.</summary>
    public long Account => account;

    /// <summary>None before the first message.</summary>
    public ChannelKind? Circle { get; set; }

    /// <summary>The battle that he lets others watch, as far as it has come.</summary>
    public StringBuilder Battle { get; } = new();

    /// <summary>Whose battle he watches.</summary>
    public long Follows { get; set; }

    /// <summary>For which class he looks for a party, when somebody calls him, and when he last asked.</summary>
    public (int Rank, DateTime Found, DateTime Asked) Search { get; set; }

    /// <summary>When the player has said the last things on this channel. All connections of the player to a channel share it.</summary>
    public Queue<DateTime> Said { get; set; } = new();

    /// <summary>Brings the next news that this connection has not asked for. A new one replaces the one before, which is cancelled.</summary>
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
