namespace Fablemarch.Engine;

/// <summary>Base class of engine objects that are pooled, because hundreds of them are needed.</summary>
abstract class Reusable
{
    /// <summary>Counter of uses. A handle from an earlier use has another number and is invalid.</summary>
    public int Use { get; set; }

    /// <summary>Clears all references, so that the pooled object doesn't keep others in memory.</summary>
    public abstract void Clear();
}

/// <summary>Reference to a pooled object. It becomes invalid when the object is returned to the pool.</summary>
readonly record struct ReusableHandle<T>(T? Item, int Use) where T : Reusable
{
    public ReusableHandle(T item) : this(item, item.Use) { }

    public T? Held => Item?.Use == Use ? Item : null;
}

/// <summary>Pool that creates the given number of objects in advance, and more when they run out.</summary>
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
