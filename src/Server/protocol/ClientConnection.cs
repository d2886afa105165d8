using System.Text;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>One open connection to a game, by which the server can speak first.</summary>
sealed class ClientConnection(TextSocket socket, long account)
{
    /// <summary>The log of a long fight has room.</summary>
    public const int MostUnread = 256, LongestText = 1 << 20;

    const int MostSaid = 5;

    static readonly TimeSpan breath = TimeSpan.FromSeconds(10);

    readonly Queue<DateTime> said = new();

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

    /// <summary>Nobody says more than five things in ten seconds. What he may say counts.</summary>
    public bool TryCountMessage(DateTime now)
    {
        while (said.TryPeek(out var first) && (first <= now - breath || first > now)) said.Dequeue(); // Clocks are set back.
        if (said.Count == MostSaid) return false;
        said.Enqueue(now);
        return true;
    }
}
