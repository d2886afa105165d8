namespace Fablemarch.Rules;

/// <summary>
/// Times of the pings by which game and server notice that a WebSocket connection is broken. The player must know it
/// after 15 seconds, also on a busy machine. A ping is only sent while nothing else arrives.
/// </summary>
public static class PingTimes
{
    public static readonly TimeSpan Interval = TimeSpan.FromSeconds(3);

    /// <summary>
    /// Time after which a connection without a reply counts as broken. A busy machine or a slow line may need some
    /// seconds.
    /// </summary>
    public static readonly TimeSpan ReplyTimeout = TimeSpan.FromSeconds(8);
}
