using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Fablemarch.Game.Tests;

/// <summary>
/// Reads all values that the battle's components of some objects hold, also in their parts. So a test can compare a
/// unit with itself after the same has happened to it again.
/// </summary>
static class ComponentState
{
    /// <summary>Lists with more items are described by their number of items.</summary>
    const int LongList = 12;

    static readonly Assembly battle = typeof(StageAnimationHandler).Assembly;

    /// <summary>The values by their path, such as "joan.StageAnimationHandler.CrowdControl.Pins".</summary>
    public static Dictionary<string, string> Read(IEnumerable<Component> components)
    {
        var all = new Dictionary<string, string>();
        var seen = new HashSet<object>(ReferenceEqualityComparer.Instance);
        foreach (var component in components)
            if (component.GetType().Assembly == battle)
                AddFields(component, $"{component.Object.Name}.{component.GetType().Name}");
        return all;

        void AddFields(object owner, string path)
        {
            if (!seen.Add(owner)) return;
            foreach (var field in EventHandlers.FieldsOf(owner.GetType()))
                if (field.DeclaringType!.Assembly == battle) Add($"{path}.{NameOf(field)}", field.GetValue(owner));
        }

        void Add(string path, object? value)
        {
            switch (value)
            {
                case SceneObject { Destroyed: true } or Component { Destroyed: true }: all[path] = "destroyed"; break;
                case SceneObject or Component: all[path] = $"{value}"; break;
                case double or DateTime: break; // A point in time.
                case float number: all[path] = number.ToString("0.##", CultureInfo.InvariantCulture); break;
                case Coroutine running: all[path] = running.Ended ? "" : "running"; break;
                case Delegate handlers: all[path] = $"{handlers.GetInvocationList().Length} handlers"; break;
                case ValueType and not Enum when IsPart(value.GetType()): AddFields(value, path); break;
                case string or ValueType: all[path] = string.Create(CultureInfo.InvariantCulture, $"{value}"); break;
                case ICollection { Count: > LongList } many: all[path] = $"{many.Count} items"; break;
                case ICollection items:
                    int count = 0;
                    foreach (object? item in items) Add($"{path}.{count++}", item);
                    break;
                case { } part when IsPart(part.GetType()): AddFields(part, path); break;
            }
        }
    }

    /// <summary>Describes the values that differ.</summary>
    public static IEnumerable<string> Differences(Dictionary<string, string> first,
        Dictionary<string, string> second) =>
        from path in first.Keys.Union(second.Keys)
        let was = first.GetValueOrDefault(path, "")
        let value = second.GetValueOrDefault(path, "")
        where was != value
        select $"{path}: {(was == "" ? "nothing" : was)}, then {(value == "" ? "nothing" : value)}";

    /// <summary>
    /// Whether objects of a type belong to the component that holds them. Rows of tables and coroutines don't.
    /// </summary>
    static bool IsPart(Type type) =>
        type.Assembly == battle && type != typeof(BuffKind) && !type.IsDefined(typeof(CompilerGeneratedAttribute));

    /// <summary>Name of the property that the compiler has made the field for, or of the field.</summary>
    static string NameOf(FieldInfo field) =>
        field.Name.StartsWith('<') ? field.Name[1..field.Name.IndexOf('>', StringComparison.Ordinal)] : field.Name;
}
