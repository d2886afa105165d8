namespace Fablemarch.Game;

/// <summary>
/// Clock that follows the server's time, because the clock of the device may be wrong. It decides when days and waiting
/// times end.
/// </summary>
public static class ServerTime
{
    /// <summary>
    /// Largest difference to the device's clock that is ignored, so that times on the screen don't jump by a few
    /// seconds.
    /// </summary>
    static readonly TimeSpan Tolerance = TimeSpan.FromSeconds(30);

    static TimeSpan ahead;

    /// <summary>Current time of the server, in UTC.</summary>
    public static DateTime Now => Loop.Current.Clock.Utc + ahead;

    /// <summary>
    /// Corrects the clock by the date of a reply that has just arrived, but only as far as the date proves it wrong:
    /// the server wrote the date at an unknown moment since the request. So a quick reply sets the clock exactly, and
    /// one that was read after the device had slept leaves it alone.
    /// </summary>
    /// <param name="date">Time of the server when it wrote the reply.</param>
    /// <param name="sent">Time of the device when it sent the request.</param>
    internal static void Synchronize(DateTime date, DateTime sent)
    {
        var (least, most) = (date - Loop.Current.Clock.Utc, date - sent);
        if (least > most) return; // The device's clock was set back meanwhile.
        var between = TimeSpan.FromTicks(Math.Clamp(ahead.Ticks, least.Ticks, most.Ticks));
        ahead = between.Duration() > Tolerance ? between : TimeSpan.Zero;
    }

    internal static void ResetStatics() => ahead = default;
}
