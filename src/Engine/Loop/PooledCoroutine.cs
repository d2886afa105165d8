using System.Collections;

namespace Fablemarch.Engine;

/// <summary>
/// Reusable steps for a coroutine that is started often, as for every blow, without garbage from a new iterator. Create
/// it once with <c>flashing = new(Flash)</c> and start it with <c>Start(flashing.With(color))</c>. Steps without a
/// parameter that never run twice at a time can be kept as an <c>IEnumerable</c>: <c>Start(flying.GetEnumerator())</c>.
/// </summary>
public sealed class PooledCoroutine<T>
{
    readonly Func<CoroutineArguments<T>, IEnumerable<Wait>> make;
    CoroutineArguments<T>? free;

    /// <param name="atOnce">Number of runs at the same time for which steps are made in advance. More are made when
    /// they are needed.</param>
    public PooledCoroutine(Func<CoroutineArguments<T>, IEnumerable<Wait>> make, int atOnce = 1)
    {
        this.make = make;
        for (int i = 0; i < atOnce; i++) Return(new(this, make));
    }

    /// <summary>Returns the steps with a value for their parameter. Start or await the result exactly once.</summary>
    public IEnumerator<Wait> With(T value)
    {
        var run = free ?? new(this, make);
        free = run.Next;
        return run.Begin(value);
    }

    internal void Return(CoroutineArguments<T> run) => (run.Next, free) = (free, run);
}

/// <summary>One run of a <see cref="PooledCoroutine{T}"/> with the value of its parameter.</summary>
public sealed class CoroutineArguments<T> : IEnumerator<Wait>
{
    readonly PooledCoroutine<T> home;
    readonly IEnumerable<Wait> steps;
    IEnumerator<Wait>? running;

    internal CoroutineArguments(PooledCoroutine<T> home, Func<CoroutineArguments<T>, IEnumerable<Wait>> make) =>
        (this.home, steps) = (home, make(this));

    public T Value { get; private set; } = default!;

    internal CoroutineArguments<T>? Next { get; set; }

    Wait IEnumerator<Wait>.Current => running!.Current;

    object IEnumerator.Current => running!.Current;

    internal CoroutineArguments<T> Begin(T value)
    {
        (Value, running) = (value, steps.GetEnumerator()); // An iterator that was disposed of returns itself here.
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
