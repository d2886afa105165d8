namespace Fablemarch.Engine;

/// <summary>Something that the engine needs by the hundred and uses again.</summary>
abstract class Reusable
{
    /// <summary>Number of its current use. A handle from an earlier use no longer reaches it.</summary>
    public int Use { get; set; }

    /// <summary>Drops all references of its last use.</summary>
    public abstract void Clear();
}

/// <summary>A reference that is valid only during one use of a reusable object.</summary>
readonly record struct ReusableHandle<T>(T? Item, int Use) where T : Reusable
{
    public ReusableHandle(T item) : this(item, item.Use) { }

    public T? Held => Item?.Use == Use ? Item : null;
}

/// <summary>Keeps so many objects ready, and makes as many more when they run out.</summary>
sealed class ReusablePool<T>(int count) where T : Reusable, new()
{
    readonly Stack<T> free = new(count);

    public T Take()
    {
        if (free.Count == 0)
            for (int i = 0; i < count; i++) free.Push(new T());
        return free.Pop();
    }

    public void Return(T item)
    {
        item.Use++;
        item.Clear();
        free.Push(item);
    }
}
