using System.Reflection;

namespace Fablemarch.Game.Tests;

/// <summary>Counts by type what an engine still holds on to: objects, components, routines, delayed calls and handlers. Content stays loaded and does not count.</summary>
static class Census
{
    const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>A routine or a delayed call, unless it only lies in reserve.</summary>
    static bool IsRunning(object one) => one.GetType().Name is "Runner" or "Entry" && one.GetType().GetProperty("Owner")?.GetValue(one) != null;

    public static IEnumerable<string> Take(Loop loop)
    {
        var seen = new HashSet<object>(ReferenceEqualityComparer.Instance) { loop.Assets, loop.Templates };
        var open = new Stack<object>([loop]);
        while (open.TryPop(out object? one))
        {
            if (!seen.Add(one)) continue;
            if (one is Array many)
            {
                if (!many.GetType().GetElementType()!.IsPrimitive)
                    foreach (object? item in many) Note(item);
            }
            else
                for (var type = one.GetType(); type != null; type = type.BaseType)
                    foreach (var field in type.GetFields(Own))
                        if (!field.FieldType.IsPrimitive && !field.FieldType.IsPointer) Note(field.GetValue(one));
        }
        return from one in seen
               let type = one.GetType()
               where one is SceneObject or Component or Delegate || IsRunning(one)
               group one by one is Delegate call ? $"{call.Method.DeclaringType?.Name}.{call.Method.Name}" : type.Name into kind
               orderby kind.Key
               select $"{kind.Key}: {kind.Count()}";

        void Note(object? value)
        {
            if (value is not (null or string or MemberInfo or Assembly or Module)) open.Push(value);
        }
    }
}
