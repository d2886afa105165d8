namespace Fablemarch.Engine;

/// <summary>
/// A list that can be changed while it is enumerated. Each enumeration sees the list as it was at its start.
/// </summary>
public sealed class CopyOnWriteList<T> where T : class
{
    List<T> items = [];
    int walks;

    public int Count => items.Count;

    public T this[int index] => items[index];

    public int IndexOf(T item) => items.IndexOf(item);

    public void Add(T item) => Writable().Add(item);

    public void Insert(int index, T item) => Writable().Insert(index, item);

    /// <summary>
    /// Removes an item. PERF: searches from the end, because items that were added last are mostly removed first.
    /// </summary>
    public bool Remove(T item)
    {
        for (int i = items.Count - 1; i >= 0; i--)
        {
            if (!ReferenceEquals(items[i], item)) continue;
            Writable().RemoveAt(i);
            return true;
        }
        return false;
    }

    public void Clear()
    {
        if (walks == 0) items.Clear();
        else (items, walks) = ([], 0);
    }

    public void Reserve(int count) => items.EnsureCapacity(count);

    public Walk GetEnumerator() => new(this);

    /// <summary>Returns the list to change. If it is being enumerated, that is a copy.</summary>
    List<T> Writable()
    {
        if (walks == 0) return items;
        walks = 0;
        return items = [.. items];
    }

    public struct Walk : IDisposable
    {
        readonly CopyOnWriteList<T> list;
        readonly List<T> seen;
        int next;

        internal Walk(CopyOnWriteList<T> list)
        {
            this.list = list;
            seen = list.items;
            list.walks++;
        }

        public readonly T Current => seen[next - 1];

        public bool MoveNext() => next++ < seen.Count;

        public readonly void Dispose()
        {
            if (ReferenceEquals(seen, list.items)) list.walks--;
        }
    }
}
