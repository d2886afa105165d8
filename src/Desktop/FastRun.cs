using Fablemarch.Server;

namespace Fablemarch.Desktop;

/// <summary>
/// Keeps the game's server in step with runs that are faster than real time: pictures, measurements and runs without a window. The server gets the
/// game's clock, and time to answer.
/// </summary>
sealed class FastRun
{
    static readonly TimeSpan patience = TimeSpan.FromSeconds(10);

    public ManualTimeProvider Time { get; } = new(DateTime.UtcNow);

    /// <summary>Waits for the server's answers, up to a limit. An answer that takes even longer is late for the game, too.</summary>
    public void WaitForServer(Loop loop)
    {
        loop.TakeExpected().Wait(patience);
        Time.Reach(loop.Clock.Utc);
    }
}
