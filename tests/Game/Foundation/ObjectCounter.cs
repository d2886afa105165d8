using System.Reflection;
using System.Runtime.CompilerServices;

namespace Fablemarch.Game.Tests;

/// <summary>Counts the objects that an engine still refers to.</summary>
static class ObjectCounter
{
    /// <summary>
    /// Types of coroutines and delayed calls. Their names are private, so a renamed type must make the tests fail.
    /// </summary>
    static readonly Type[] reused =
    [
        .. from name in (string[])["CoroutineRunner", "DelayedCall+Entry"]
           select typeof(Loop).Assembly.GetType($"{typeof(Loop).Namespace}.{name}", throwOnError: true),
    ];

    /// <summary>
    /// Number of objects, components, coroutines, delayed calls and handlers by type. Loaded content isn't counted.
    /// </summary>
    public static IEnumerable<string> CountObjects(Loop loop) =>
        from one in FindReachable([loop], but: [loop.Assets, loop.Templates])
        where one is SceneObject or Component or Delegate || IsRunning(one)
        group one by one is Delegate call
            ? $"{call.Method.DeclaringType?.Name}.{call.Method.Name}"
            : one.GetType().Name into kind
        orderby kind.Key
        select $"{kind.Key}: {kind.Count()}";

    /// <summary>
    /// Size in bytes by type of everything that the engine and the static fields of the game refer to. Unlike the size
    /// of the heap it doesn't depend on other tests.
    /// </summary>
    public static Dictionary<string, int> MeasureSizes(Loop loop) =>
        FindReachable([loop, .. StaticFields.All.Select(field => field.GetValue(null))], but: [])
            .Where(one => !one.GetType().IsValueType)
            .AggregateBy(one => $"{one.GetType()}", 0, (sum, one) => sum + SizeOf(one)).ToDictionary();

    /// <summary>Whether it is a running coroutine or delayed call, not a pooled one.</summary>
    static bool IsRunning(object one) =>
        reused.Contains(one.GetType()) && one.GetType().GetProperty("Owner")!.GetValue(one) != null;

    static HashSet<object> FindReachable(object?[] roots, object[] but)
    {
        var seen = new HashSet<object>(but, ReferenceEqualityComparer.Instance);
        var fields = new Dictionary<Type, FieldInfo[]>();
        var open = new Stack<object?>(roots);
        while (open.TryPop(out object? one))
        {
            if (one is null or MemberInfo or Assembly or Module || !seen.Add(one)) continue;
            if (one is not Array many)
                foreach (var field in Leading(one.GetType())) open.Push(field.GetValue(one));
            else if (Leads(many.GetType().GetElementType()!))
                foreach (object? item in many) open.Push(item);
        }
        return seen;

        FieldInfo[] Leading(Type type) =>
            fields.TryGetValue(type, out var known)
                ? known
                : fields[type] = [.. EventHandlers.FieldsOf(type).Where(field => Leads(field.FieldType))];
        bool Leads(Type type) =>
            !type.IsPrimitive && !type.IsPointer && (!type.IsValueType || Leading(type).Length > 0);
    }

    static int SizeOf(object one) => 16 + one switch
    {
        string text => 2 * text.Length,
        Array many => many.Length * RuntimeHelpers.SizeOf(many.GetType().GetElementType()!.TypeHandle),
        _ => EventHandlers.FieldsOf(one.GetType()).Sum(field => RuntimeHelpers.SizeOf(field.FieldType.TypeHandle)),
    };
}
