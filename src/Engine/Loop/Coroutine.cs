namespace Fablemarch.Engine;

/// <summary>
/// A running sequence of steps and waits, started with <see cref="Component.Start"/>. It ends at the latest when the object of its component is
/// hidden or destroyed.
/// </summary>
public readonly struct Coroutine
{
    internal Coroutine(ReusableHandle<CoroutineRunner> handle) => Handle = handle;

    public bool Ended => Handle.Held is not { Ended: false };

    internal ReusableHandle<CoroutineRunner> Handle { get; }

    /// <summary>Ends it, and the coroutine that it waits for; <c>finally</c> blocks run. If it stops itself, it still runs on to its next wait.</summary>
    public void Stop() => Handle.Held?.Stop();
}
