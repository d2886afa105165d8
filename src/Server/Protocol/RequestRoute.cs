using System.Text.Json;

namespace Fablemarch.Server;

/// <summary>
/// The handler of an HTTP request. What it returns is the reply; what it changes in the account is saved, unless it
/// throws.
/// </summary>
/// <param name="parts">Methods that run after the handler and add members to its reply. They replace members of the
/// same name.</param>
sealed class RequestRoute(Func<RequestContext, object> handler, params Func<RequestContext, object>[] parts)
{
    /// <summary>Whether the reply is long and therefore sent compressed, including refusals.</summary>
    public bool IsCompressed { get; init; }

    /// <summary>Whether the request contains the log of a battle.</summary>
    public bool HasLog { get; init; }

    public object Answer(RequestContext context)
    {
        object answer = handler(context);
        if (parts.Length == 0) return answer;
        var reply = JsonSerializer.SerializeToNode(answer)!.AsObject();
        foreach (var part in parts)
            foreach (var (name, value) in JsonSerializer.SerializeToNode(part(context))!.AsObject())
                reply[name] = value?.DeepClone();
        return reply;
    }
}
