/*
 * Finds by reflection, in classes that carry HearsAttribute, the method for each message and, by
 * circle, the one that runs when somebody leaves. Both tables are filled when the type is first
 * used.
 */
using System.Collections.Frozen;
using System.Reflection;

namespace Fablemarch.Server;

/// <summary>Who answers a message, found by its name.</summary>
sealed record Spoken(Circle Circle, bool IsFirst, Func<Call, object?> Answer)
{
    /// <summary>
    /// The key is the method's name without its circle, so names must differ across circles. The
    /// method named by Last is looked up as non-public, which keeps it out of this table.
    /// </summary>
    public static FrozenDictionary<string, Spoken> All { get; } = (
        from type in typeof(Spoken).Assembly.GetTypes()
        let hears = type.GetCustomAttribute<HearsAttribute>()
        where hears != null
        from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public)
        select KeyValuePair.Create(method.Name,
            new Spoken(hears.Circle, method.Name == hears.First, method.CreateDelegate<Func<Call, object?>>()))).ToFrozenDictionary();

    /// <summary>Who hears that somebody has gone.</summary>
    public static FrozenDictionary<Circle, Action<Call>> Last { get; } = (
        from type in typeof(Spoken).Assembly.GetTypes()
        let hears = type.GetCustomAttribute<HearsAttribute>()
        where hears?.Last != null
        select KeyValuePair.Create(hears.Circle,
            type.GetMethod(hears.Last!, BindingFlags.Static | BindingFlags.NonPublic)!.CreateDelegate<Action<Call>>())).ToFrozenDictionary();
}
