using System.Collections;
using System.Globalization;
using System.Reflection;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Lists what objects show and what their components remember: texts, pictures, selections, scroll positions, lists,
/// flags and numbers of event handlers. Two lists can be compared, for example that of a used screen with that of a new
/// one.
/// </summary>
static class StateReader
{
    /// <summary>How many objects deep the data of a component and of a static field are read.</summary>
    const int Depth = 3, StaticDepth = 5;

    /// <summary>Scroll positions are rounded to this, because a list may still be rolling.</summary>
    const float Coarse = 60;

    const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    static readonly Dictionary<Type, (string Name, Func<object, object?> Read)[]> members = [];

    /// <summary>
    /// Returns the values of all active objects below one, by the path of the object, then by component and member.
    /// </summary>
    public static Dictionary<string, Dictionary<string, string>> Read(SceneObject top, bool hiddenToo = false)
    {
        var found = new Dictionary<string, Dictionary<string, string>>();
        var components = new List<Component>();
        top.CollectBelow(components, hiddenToo);
        Read(top, top.Name, components.ToLookup(component => component.Object), hiddenToo, found);
        return found;
    }

    /// <summary>Returns the values of a component, or of another object as a whole.</summary>
    public static Dictionary<string, string> Read(object data) => data is Component component
        ? ValuesOf(component).ToDictionary() : new() { [data.GetType().Name] = Describe(data, StaticDepth) };

    /// <summary>Returns the values of all static fields of the game.</summary>
    public static Dictionary<string, string> ReadStatics() =>
        StaticFields.All.GroupBy(field => $"{field.DeclaringType!.Name}.{NameOf(field)}")
            .ToDictionary(group => group.Key, group => Describe(group.First().GetValue(null), StaticDepth));

    static void Read(SceneObject at, string path, ILookup<SceneObject, Component> components, bool hiddenToo,
        Dictionary<string, Dictionary<string, string>> found)
    {
        var own = found[path] = [];
        foreach (var component in components[at])
            foreach (var (name, value) in ValuesOf(component)) own[$"{component.GetType().Name}.{name}"] = value;
        var names = new Dictionary<string, int>();
        foreach (var child in at.Children)
        {
            if (!hiddenToo && !child.Active) continue;
            int same = names[child.Name] = names.GetValueOrDefault(child.Name) + 1;
            Read(child, $"{path}/{child.Name}{(same > 1 ? $"[{same}]" : "")}", components, hiddenToo, found);
        }
    }

    static IEnumerable<(string Name, string Value)> ValuesOf(Component component) => component switch
    {
        Label label => [("Text", label.DisplayedText), ("Color", Describe(label.Color, 1))],
        Image image =>
            [("Sprite", image.Sprite?.Name ?? ""), ("Color", Describe(image.Color, 1)), ("Grey", $"{image.Grey}"),
                ("Amount", Describe(image.Amount, 0))],
        Button button => [("Usable", $"{button.Usable}")],
        Toggle toggle => [("On", $"{toggle.On}")],
        TextInput input => [("Text", input.Text)],
        DropDown list => [("Chosen", $"{list.Chosen}")],
        ScrollArea area => [("Offset", $"{MathF.Round(area.Offset.Length() / Coarse) * Coarse}")],
        Figure figure => [("Model", figure.Model?.Name ?? "")],
        Portrait portrait => [("Figure", portrait.Figure)],
        _ when component.GetType().Assembly == typeof(Component).Assembly => [],
        _ =>
            from member in MembersOf(component.GetType()) select (member.Name, Describe(member.Read(component), Depth)),
    };

    /// <summary>Describes a value by its content, and a hero or a row of a table by its ID.</summary>
    static string Describe(object? value, int depth)
    {
        switch (value)
        {
            case null or Destroyable { Destroyed: true }: return "null";
            case string text: return text;
            case float number: return number.ToString("0.##", CultureInfo.InvariantCulture);
            case Color color: return $"{color.R} {color.G} {color.B} {color.A}";
            case Delegate calls: return $"{calls.GetInvocationList().Length} handlers";
            case SceneObject one: return one.Name;
            case Component one: return one.Object.Name;
            case Sprite sprite: return sprite.Name;
            case IAsset: return value.GetType().Name;
            case HeroData hero when depth <= Depth: return $"hero {hero.ID}";
            case IConvertible: return Convert.ToString(value, CultureInfo.InvariantCulture)!;
        }
        var type = value.GetType();
        if (IdOfRow(value) is { } id) return $"{type.Name} {id}";
        if (depth == 0) return "";
        if (value is IDictionary map)
            return string.Join(", ",
                map.Keys.Cast<object>().Select(key => $"{Describe(key, depth - 1)}: {Describe(map[key], depth - 1)}")
                    .Order(StringComparer.Ordinal));
        if (value is IEnumerable many)
            return $"[{string.Join(", ", many.Cast<object?>().Select(one => Describe(one, depth - 1)))}]";
        return type.FullName!.StartsWith("Fablemarch.", StringComparison.Ordinal)
            || type.FullName.StartsWith("System.ValueTuple", StringComparison.Ordinal)
            ? $"({string.Join(", ", MembersOf(type).Select(member => $"{member.Name} {Describe(member.Read(value), depth - 1)}"))})" : type.Name;
    }

    /// <summary>The ID of a row of a table, or null for another object.</summary>
    public static object? IdOfRow(object value) =>
        Array.Exists(value.GetType().GetInterfaces(),
            one => one.IsGenericType && one.GetGenericTypeDefinition() == typeof(IScript<>))
            ? (value.GetType().GetProperty("ID") ?? value.GetType().GetProperty("id"))?.GetValue(value) : null;

    /// <summary>
    /// The fields of a type with its base types, without those of the engine. Times are left out, because they differ
    /// between any two games.
    /// </summary>
    public static (string Name, Func<object, object?> Read)[] MembersOf(Type type)
    {
        if (members.TryGetValue(type, out var known)) return known;
        return members[type] =
        [
            .. from field in EventHandlers.FieldsOf(type)
               where field.DeclaringType!.Assembly != typeof(Component).Assembly && field.FieldType != typeof(double)
                   && field.FieldType != typeof(DateTime)
               let name = NameOf(field)
               // The property decodes numbers that are stored in a masked form.
               let property = name == field.Name ? null : field.DeclaringType!.GetProperty(name, Own)
               select (name, property == null ? field.GetValue : new Func<object, object?>(property.GetValue)),
        ];
    }

    /// <summary>The name of a field, or that of the property to which the field belongs.</summary>
    static string NameOf(FieldInfo field) =>
        field.Name.Split('<', '>') is [_, var property, ..] ? property : field.Name;
}
