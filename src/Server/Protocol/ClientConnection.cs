using System.Text;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// An open WebSocket connection to a game. Over it the server can send messages that the game hasn't asked for.
/// </summary>
sealed class ClientConnection(TextSocket socket, long account)
{
    /// <summary>
    /// MostUnread: maximum number of characters that can wait to be sent. MostOfAll: maximum for all connections
    /// together. LongestText: maximum size of a received message in bytes, enough for the log of a long battle.
    /// </summary>
    public const int MostUnread = 1 << 22, MostOfAll = 1 << 25, LongestText = 1 << 20;

    public TextSocket Socket => socket;

    /// <summary>
    /// ID of the player's account. It is determined when the connection opens, never by a message's content.
    /// </summary>
    public long Account => account;

    /// <summary>Channel that the connection has joined; null before the first message.</summary>
    public ChannelKind? Channel { get; set; }

    /// <summary>
    /// Log of the player's current battle up to now, which is sent to spectators. Null if there is none, or if it is
    /// too long.
    /// </summary>
    public StringBuilder? Battle { get; set; }

    /// <summary>Account ID of the player whose battle this connection watches.</summary>
    public long WatchedAccount { get; set; }

    /// <summary>
    /// Search for a conquest party: the class, the time at which a party will be found, and the time of the game's last
    /// request.
    /// </summary>
    public (int Rank, DateTime Found, DateTime Asked) Search { get; set; }

    /// <summary>
    /// Limit for what the player says on this channel. All connections of the player to the channel share it.
    /// </summary>
    public RateLimit Said { get; set; } = NewSaid();

    /// <summary>Replies to the player's last messages on this channel, also over earlier connections.</summary>
    public MessageReplies Replies { get; set; } = new();

    /// <summary>
    /// Timer for the next message that the server sends by itself. Setting a new timer cancels the old one.
    /// </summary>
    public IDisposable? Timer
    {
        get;
        set
        {
            field?.Dispose();
            field = value;
        }
    }

    /// <summary>
    /// Checks how many messages the player has sent in the last ten seconds. Returns false for a message beyond the
    /// limit, which isn't counted.
    /// </summary>
    public bool TryCountMessage(DateTime now) => Said.TryCount(now);

    public static RateLimit NewSaid() => new(PlayerLimits.ChatLinesAtOnce, TimeSpan.FromSeconds(10));
}
