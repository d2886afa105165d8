namespace Fablemarch.Game;

/// <summary>The server's clock. Days and waiting times end by it, because the clock of the device may be wrong.</summary>
public static class ServerTime
{
    /// <summary>Differences up to this length are ignored: a reply takes time, and it states only whole seconds.</summary>
    static readonly TimeSpan Way = TimeSpan.FromSeconds(30);

    static TimeSpan ahead;

    /// <summary>Current time of the server, in universal time.</summary>
    public static DateTime Now => Loop.Current.Clock.Utc + ahead;

    /// <param name="date">Time at which the server wrote a reply that has just arrived.</param>
    internal static void Learn(DateTime date)
    {
        var between = date - Loop.Current.Clock.Utc;
        ahead = between.Duration() > Way ? between : TimeSpan.Zero;
    }

    internal static void ResetStatics() => ahead = default;
}
