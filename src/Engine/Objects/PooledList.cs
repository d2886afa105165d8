namespace Fablemarch.Engine;

/// <summary>
/// Pooled list for use within a method: <c>using var team = Loop.RentList&lt;SceneObject&gt;()</c>. It is empty at
/// first, and nested calls get different lists.
/// </summary>
public sealed class PooledList<T> : List<T>, IDisposable
{
    const int InitialCapacity = 32; // Number of items for which a new list has room. It can grow.

    readonly Stack<PooledList<T>> home;
    bool lent;

    PooledList(Stack<PooledList<T>> home) : base(InitialCapacity) => this.home = home;

    public void Dispose()
    {
        if (!lent) return;
        lent = false;
        Clear();
        home.Push(this);
    }

    internal static PooledList<T> From(Stack<PooledList<T>> home)
    {
        var list = home.TryPop(out var free) ? free : new(home);
        list.lent = true;
        return list;
    }
}
