namespace Fablemarch.Engine;

/// <summary>A running sequence of steps and waits. It belongs to a component and ends, at the latest, when that one's object is hidden or destroyed.</summary>
public readonly struct Coroutine
{
    internal Coroutine(ReusableHandle<CoroutineRunner> handle) => Handle = handle;

    public bool Ended => Handle.Held is not { Ended: false };

    internal ReusableHandle<CoroutineRunner> Handle { get; }

    /// <summary>Ends it together with the one it waits for; <c>finally</c> blocks run. Stopping itself, it still goes on to its next wait.</summary>
    public void Stop() => Handle.Held?.Stop();
}
