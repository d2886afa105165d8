using Fablemarch.Server;

namespace Fablemarch.Desktop;

/// <summary>
/// Synchronizes the game's server with a game that runs faster than real time, as for screenshots and measurements. The
/// server uses the game's clock.
/// </summary>
sealed class FastRun
{
    // Longest real time to wait for the server's replies.
    static readonly TimeSpan ReplyTimeout = TimeSpan.FromSeconds(10);

    public ManualTimeProvider Time { get; } = new(DateTime.UtcNow);

    /// <summary>Waits until the server has answered all requests, or until a time limit.</summary>
    public void WaitForServer(Loop loop)
    {
        loop.TakeExpected().Wait(ReplyTimeout);
        Time.Reach(loop.Clock.Utc);
    }
}
