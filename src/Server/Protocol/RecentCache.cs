using System.Diagnostics.CodeAnalysis;

namespace Fablemarch.Server;

/// <summary>
/// Cache with a maximum size. When it is full, it removes the half that wasn't used for the longest time, so that
/// requests from strangers can't fill the memory.
/// </summary>
/// <param name="forgotten">Called for each value that the cache forgets by itself.</param>
sealed class RecentCache<T>(int capacity, Action<T>? forgotten = null)
{
    readonly Dictionary<string, (T Value, long Used)> entries = [];
    long uses;

    public IEnumerable<KeyValuePair<string, T>> Entries =>
        entries.Select(entry => KeyValuePair.Create(entry.Key, entry.Value.Value));

    public void Add(string key, T value)
    {
        if (entries.Count >= capacity)
            foreach (var (old, (unused, _)) in entries.OrderBy(entry => entry.Value.Used).Take(capacity / 2).ToList())
            {
                entries.Remove(old);
                forgotten?.Invoke(unused);
            }
        entries.Add(key, (value, ++uses));
    }

    public bool TryGet(string key, [NotNullWhen(true)] out T? value)
    {
        bool isKnown = entries.TryGetValue(key, out var entry);
        if (isKnown) entries[key] = (entry.Value, ++uses);
        value = entry.Value;
        return isKnown;
    }

    /// <summary>Returns the value of a key. Creates it if the cache has none.</summary>
    public T GetOrAdd(string key, Func<T> create)
    {
        if (TryGet(key, out var known)) return known;
        var value = create();
        Add(key, value);
        return value;
    }

    public void Remove(string key) => entries.Remove(key);
}
