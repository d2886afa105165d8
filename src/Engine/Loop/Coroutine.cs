namespace Fablemarch.Engine;

/// <summary>
/// A running sequence of steps and waits, started with <see cref="Component.Start"/>. It ends at the latest when the
/// object of its component is hidden or destroyed.
/// </summary>
public readonly struct Coroutine
{
    internal Coroutine(ReusableHandle<CoroutineRunner> handle) => Handle = handle;

    public bool Ended => Handle.Held is not { Ended: false };

    internal ReusableHandle<CoroutineRunner> Handle { get; }

    /// <summary>
    /// Stops the coroutine and the one that it waits for; <c>finally</c> blocks run. A coroutine that stops itself
    /// still runs until its next wait.
    /// </summary>
    public void Stop() => Handle.Held?.Stop();
}
