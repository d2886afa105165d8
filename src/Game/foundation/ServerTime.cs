namespace Fablemarch.Game;

/// <summary>What the server's clock shows: days and waits end by it, however wrong the device's own may be.</summary>
public static class ServerTime
{
    /// <summary>So much an answer may take on its way, and so much is lost in whole seconds.</summary>
    static readonly TimeSpan Way = TimeSpan.FromSeconds(30);

    static TimeSpan ahead;

    /// <summary>Universal time.</summary>
    public static DateTime Now => Loop.Current.Clock.Utc + ahead;

    /// <param name="date">When an answer that has just come was written.</param>
    internal static void Learn(DateTime date)
    {
        var between = date - Loop.Current.Clock.Utc;
        ahead = between.Duration() > Way ? between : TimeSpan.Zero;
    }

    internal static void ResetStatics() => ahead = default;
}
