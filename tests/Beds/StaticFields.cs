using System.Reflection;
using System.Runtime.CompilerServices;

namespace Fablemarch.Tests;

/// <summary>
/// All static fields of the game, including those of properties and events. The fields of a generic base class are
/// listed for each of its types.
/// </summary>
static class StaticFields
{
    const BindingFlags Own = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic
        | BindingFlags.DeclaredOnly;

    public static IReadOnlyList<FieldInfo> All { get; } =
    [
        .. Boot.Floors.SelectMany(floor => floor.GetTypes()).SelectMany(Bases).Distinct()
            .SelectMany(type => type.GetFields(Own))
            .Where(field => !field.IsLiteral),
    ];

    static IEnumerable<Type> Bases(Type type)
    {
        for (var at = type; at != null && Boot.Floors.Contains(at.Assembly); at = at.BaseType)
            if (!at.IsEnum && !at.ContainsGenericParameters && !at.IsDefined(typeof(CompilerGeneratedAttribute), false)
                && at.Namespace != "System.Text.RegularExpressions.Generated")
            {
                yield return at;
            }
    }
}
