using System.Collections.Frozen;
using System.Reflection;
using System.Text.Json;

namespace Fablemarch.Server;

/// <summary>Who answers a request, found by its address.</summary>
sealed record Endpoint(Func<Call, object> Answer, bool Packed)
{
    const BindingFlags Declared = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    public static FrozenDictionary<string, Endpoint> All { get; } = Find().ToFrozenDictionary();

    static IEnumerable<KeyValuePair<string, Endpoint>> Find()
    {
        var types = typeof(Endpoint).Assembly.GetTypes();
        var additions = types.SelectMany(type => type.GetMethods(Declared))
            .SelectMany(method => method.GetCustomAttributes<AddsToAttribute>(),
                (method, to) => (to.Request, Answer: method.CreateDelegate<Func<Call, object>>()))
            .ToLookup(one => one.Request, one => one.Answer);
        return from type in types
            let family = type.GetCustomAttribute<AnswersAttribute>()
            where family != null
            from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public)
            select KeyValuePair.Create($"/{family.Family}/{method.Name}".Replace("//", "/"),
                new Endpoint(With(method.CreateDelegate<Func<Call, object>>(), [.. additions[family.Replies ?? method.Name]]),
                    method.IsDefined(typeof(PackedAttribute))));
    }

    static Func<Call, object> With(Func<Call, object> answer, Func<Call, object>[] additions) => additions.Length == 0 ? answer : call =>
    {
        var reply = JsonSerializer.SerializeToNode(answer(call))!.AsObject();
        foreach (var addition in additions)
            foreach (var (name, value) in JsonSerializer.SerializeToNode(addition(call))!.AsObject()) reply[name] = value?.DeepClone();
        return reply;
    };
}
