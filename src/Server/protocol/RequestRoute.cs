/*
 * Answers which delegate serves an HTTP path by reading the attributes on the assembly's static
 * methods. The table is built once, when the type is first used: Find gathers the methods that
 * extend replies, then pairs each public method of a marked class with its extensions, and With
 * joins them into one delegate.
 */
using System.Collections.Frozen;
using System.Reflection;
using System.Text.Json;

namespace Fablemarch.Server;

/// <summary>Handler for an HTTP request, found by the request's path.</summary>
sealed record RequestRoute(Func<RequestContext, object> Answer, bool Packed)
{
    const BindingFlags Declared = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    public static FrozenDictionary<string, RequestRoute> All { get; } = Find().ToFrozenDictionary();

    static IEnumerable<KeyValuePair<string, RequestRoute>> Find()
    {
        var types = typeof(RequestRoute).Assembly.GetTypes();
        var additions = types.SelectMany(type => type.GetMethods(Declared))
            .SelectMany(method => method.GetCustomAttributes<ExtendsReplyAttribute>(),
                (method, to) => (to.Request, Answer: method.CreateDelegate<Func<RequestContext, object>>()))
            .ToLookup(one => one.Request, one => one.Answer);
        // The doubled slash arises when the family is empty: "//Name" becomes "/Name", while
        // "Game" gives "/Game/Name".
        return from type in types
            let family = type.GetCustomAttribute<RequestHandlersAttribute>()
            where family != null
            from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public)
            select KeyValuePair.Create($"/{family.Family}/{method.Name}".Replace("//", "/"),
                new RequestRoute(With(method.CreateDelegate<Func<RequestContext, object>>(), [.. additions[family.Replies ?? method.Name]]),
                    method.IsDefined(typeof(CompressedReplyAttribute))));
    }

    static Func<RequestContext, object> With(Func<RequestContext, object> answer, Func<RequestContext, object>[] additions) =>
        additions.Length == 0 ? answer : context =>
    {
        // The additions run after the handler and so see what it has changed. Handler and
        // additions alike must return something that serializes to a JSON object.
        var reply = JsonSerializer.SerializeToNode(answer(context))!.AsObject();
        // A later addition overwrites a field of the same name. The clone is needed because a
        // JsonNode that already has a parent cannot be put under another.
        foreach (var addition in additions)
            foreach (var (name, value) in JsonSerializer.SerializeToNode(addition(context))!.AsObject()) reply[name] = value?.DeepClone();
        return reply;
    };
}
