using System.Collections.Frozen;
using System.Reflection;

namespace Fablemarch.Server;

/// <summary>Who answers a request, found by its address.</summary>
sealed record Endpoint(Func<Call, object> Answer, bool Packed)
{
    public static FrozenDictionary<string, Endpoint> All { get; } = Find().ToFrozenDictionary();

    static IEnumerable<KeyValuePair<string, Endpoint>> Find() =>
        from type in typeof(Endpoint).Assembly.GetTypes()
        let family = type.GetCustomAttribute<AnswersAttribute>()
        where family != null
        from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public)
        select KeyValuePair.Create($"/{family.Family}/{method.Name}", new Endpoint(method.CreateDelegate<Func<Call, object>>(), method.IsDefined(typeof(PackedAttribute))));
}
