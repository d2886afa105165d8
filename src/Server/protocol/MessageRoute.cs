using System.Collections.Frozen;
using System.Reflection;

namespace Fablemarch.Server;

/// <summary>Handler for a WebSocket message, found by the message's name.</summary>
sealed record MessageRoute(ChannelKind Channel, bool IsFirst, Func<RequestContext, object?> Answer)
{
    public static FrozenDictionary<string, MessageRoute> All { get; } = (
        from type in typeof(MessageRoute).Assembly.GetTypes()
        let hears = type.GetCustomAttribute<MessageHandlersAttribute>()
        where hears != null
        from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public)
        select KeyValuePair.Create(method.Name,
            new MessageRoute(hears.Channel, method.Name == hears.First, method.CreateDelegate<Func<RequestContext, object?>>()))).ToFrozenDictionary();

    /// <summary>Handlers that are called when a player's last connection to a channel has closed.</summary>
    public static FrozenDictionary<ChannelKind, Action<RequestContext>> Last { get; } = (
        from type in typeof(MessageRoute).Assembly.GetTypes()
        let hears = type.GetCustomAttribute<MessageHandlersAttribute>()
        where hears?.Last != null
        select KeyValuePair.Create(hears.Channel,
            type.GetMethod(hears.Last!, BindingFlags.Static | BindingFlags.NonPublic)!.CreateDelegate<Action<RequestContext>>())).ToFrozenDictionary();
}
