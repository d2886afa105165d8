using Fablemarch.Server;

namespace Fablemarch.Desktop;

/// <summary>Pictures, measurements and runs without a window live through minutes in a moment; a
/// server does not. It gets the game's clock, and time to answer.</summary>
sealed class FastRun
{
    static readonly TimeSpan patience = TimeSpan.FromSeconds(10);

    public ManualTimeProvider Time { get; } = new(DateTime.UtcNow);

    /// <summary>An answer that takes even longer is late for the game too.</summary>
    public void WaitForServer(Loop loop)
    {
        loop.TakeExpected().Wait(patience);
        Time.Reach(loop.Clock.Utc);
    }
}
