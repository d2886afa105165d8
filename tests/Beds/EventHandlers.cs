using System.Reflection;

namespace Fablemarch.Tests;

/// <summary>Finds components that stay subscribed to an event after they were left.</summary>
static class EventHandlers
{
    /// <summary>
    /// Number of handlers of each event and callback, by component and field or by type and static field.
    /// </summary>
    public static Dictionary<string, int> Count(IEnumerable<Component> components)
    {
        var own = from component in components
                  from field in FieldsOf(component.GetType())
                  where field.FieldType.IsSubclassOf(typeof(Delegate))
                  select ($"{component}.{field.Name}", field.GetValue(component) as Delegate);
        var shared = from field in StaticFields.All
            select ($"{field.DeclaringType!.Name}.{field.Name}", field.GetValue(null) as Delegate);
        return own.Concat(shared).GroupBy(one => one.Item1)
            .ToDictionary(group => group.Key, group => group.Sum(one => one.Item2?.GetInvocationList().Length ?? 0));
    }

    /// <summary>Describes the entries whose number has grown.</summary>
    public static IEnumerable<string> FindGrowth(Dictionary<string, int> before, Dictionary<string, int> after) =>
        from one in after
        let known = before.GetValueOrDefault(one.Key)
        where one.Value > known
        select $"{one.Key}: {known}, then {one.Value}";

    public static IEnumerable<FieldInfo> FieldsOf(Type? type) => type == null
        ? []
        : type.GetFields(
            BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
            .Concat(FieldsOf(type.BaseType));
}
