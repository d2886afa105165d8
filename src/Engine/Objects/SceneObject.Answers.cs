using System.Runtime.CompilerServices;

namespace Fablemarch.Engine;

// PERF: a fight asks a unit of thirty components for its parts a hundred times a frame. So an object with many remembers
// what it has answered since they last changed, each answer at a place that follows from the type, or next to it.
public sealed partial class SceneObject
{
    const int Few = 8, Room = 32;

    (nint Type, object? Part)[] answers = [];
    int answered;

    /// <summary>The first component of that type, base type or interface.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)] // Whoever asks knows the type, and with it the place.
    public T? Get<T>() where T : class
    {
        nint type = typeof(T).TypeHandle.Value;
        int place = (int)(type >> 4 ^ type >> 9) & Room - 1;
        return (uint)place < (uint)answers.Length && answers[place].Type == type ? Unsafe.As<T>(answers[place].Part) : Find<T>(type, place);
    }

    T? Find<T>(nint type, int place) where T : class
    {
        if (components.Count <= Few) return First<T>();
        if (answers.Length == 0) answers = new (nint, object?)[Room];
        for (; answers[place].Type != 0; place = place + 1 & Room - 1)
            if (answers[place].Type == type) return Unsafe.As<T>(answers[place].Part);

        var found = First<T>();
        answers[place] = (type, found);
        if (++answered > Room - 4) Forget();
        return found;
    }

    T? First<T>() where T : class
    {
        for (int i = 0; i < components.Count; i++)
            if (components[i] is T found) return found;
        return null;
    }

    void Forget()
    {
        if (answered > 0) Array.Clear(answers);
        answered = 0;
    }
}
