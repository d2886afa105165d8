namespace Fablemarch.Rules;

/// <summary>
/// Times of the pings by which game and server notice that a WebSocket connection is broken. The player must know it
/// after 15 seconds, also on a busy machine. A ping is only sent while nothing else arrives.
/// </summary>
public static class PingTimes
{
    /// <summary>Factor for both times. Tests make it smaller, so that they needn't wait as long.</summary>
    public static double Factor { get; set; } = 1;

    public static TimeSpan Interval => TimeSpan.FromSeconds(3) * Factor;

    /// <summary>
    /// Time after which a connection without a reply counts as broken. A busy machine or a slow line may need some
    /// seconds.
    /// </summary>
    public static TimeSpan ReplyTimeout => TimeSpan.FromSeconds(8) * Factor;
}
