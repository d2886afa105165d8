namespace Fablemarch.Engine;

/// <summary>What the engine starts by the hundred and uses again when it has ended.</summary>
abstract class Reusable
{
    /// <summary>Counts its uses, so that a handle kept from an earlier one no longer reaches it.</summary>
    public int Use { get; set; }

    /// <summary>Lets go of all that its last use has held.</summary>
    public abstract void Clear();
}

/// <summary>Reaches something reusable for as long as one use of it lasts.</summary>
readonly record struct ReusableHandle<T>(T? Item, int Use) where T : Reusable
{
    public ReusableHandle(T item) : this(item, item.Use) { }

    public T? Held => Item?.Use == Use ? Item : null;
}

/// <summary>Keeps so many ready, and makes as many more when they run out.</summary>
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
