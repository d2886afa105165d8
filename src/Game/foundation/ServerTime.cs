namespace Fablemarch.Game;

/// <summary>Clock that follows the server's time, because the clock of the device may be wrong. It decides when days and waiting times end.</summary>
public static class ServerTime
{
    /// <summary>
    /// Largest difference to the device's clock that is ignored. Small differences come from the duration of a request and from
    /// rounding to seconds.
    /// </summary>
    static readonly TimeSpan Tolerance = TimeSpan.FromSeconds(30);

    static TimeSpan ahead;

    /// <summary>Current time of the server, in UTC.</summary>
    public static DateTime Now => Loop.Current.Clock.Utc + ahead;

    /// <summary>Sets the clock by the time of the server.</summary>
    /// <param name="date">Time at which the server wrote a reply that has just arrived.</param>
    internal static void Synchronize(DateTime date)
    {
        var between = date - Loop.Current.Clock.Utc;
        ahead = between.Duration() > Tolerance ? between : TimeSpan.Zero;
    }

    internal static void ResetStatics() => ahead = default;
}
