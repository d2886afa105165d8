using System.Collections;

namespace Fablemarch.Engine;

/// <summary>
/// The steps of a routine that is started over and over, as by every blow. Calling an iterator makes garbage; these are made once and gone through anew:
/// <c>flashing = new(Flash)</c> in the constructor, then <c>Start(flashing.With(color))</c>. Steps that are given nothing and run one at a time
/// need only be kept as an <c>IEnumerable</c>: <c>Start(flying.GetEnumerator())</c>.
/// </summary>
public sealed class PooledCoroutine<T>
{
    readonly Func<CoroutineArguments<T>, IEnumerable<Wait>> make;
    CoroutineArguments<T>? free;

    /// <param name="atOnce">So many may run side by side before another has to be made.</param>
    public PooledCoroutine(Func<CoroutineArguments<T>, IEnumerable<Wait>> make, int atOnce = 1)
    {
        this.make = make;
        for (int i = 0; i < atOnce; i++) Return(new(this, make));
    }

    /// <summary>To be started or waited for, once.</summary>
    public IEnumerator<Wait> With(T value)
    {
        var run = free ?? new(this, make);
        free = run.Next;
        return run.Begin(value);
    }

    internal void Return(CoroutineArguments<T> run) => (run.Next, free) = (free, run);
}

/// <summary>What one run of <see cref="PooledCoroutine{T}"/> was started with.</summary>
public sealed class CoroutineArguments<T> : IEnumerator<Wait>
{
    readonly PooledCoroutine<T> home;
    readonly IEnumerable<Wait> steps;
    IEnumerator<Wait>? running;

    internal CoroutineArguments(PooledCoroutine<T> home, Func<CoroutineArguments<T>, IEnumerable<Wait>> make) => (this.home, steps) = (home, make(this));

    public T Value { get; private set; } = default!;

    internal CoroutineArguments<T>? Next { get; set; }

    Wait IEnumerator<Wait>.Current => running!.Current;

    object IEnumerator.Current => running!.Current;

    internal CoroutineArguments<T> Begin(T value)
    {
        (Value, running) = (value, steps.GetEnumerator()); // An iterator that was disposed of hands out itself again.
        return this;
    }

    bool IEnumerator.MoveNext() => running!.MoveNext();

    void IEnumerator.Reset() => throw new NotSupportedException("Ask its Steps for another run.");

    void IDisposable.Dispose()
    {
        if (running is not { } ended) return;
        running = null;
        ended.Dispose();
        Value = default!;
        home.Return(this);
    }
}
