using System.Collections.Concurrent;
using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// A proxy in front of the server that disturbs requests, each in another way. A request that is repeated right after
/// that must get the same response, so that nothing counts twice.
/// </summary>
sealed partial class LossyProxy : IAsyncDisposable
{
    static readonly LineFault[] faults = [.. Enum.GetValues<LineFault>().Except([LineFault.None])];

    readonly FakeServer proxy = new();
    readonly int each;

    /// <summary>Number of the last request to each path, by which the server recognizes a repeated one.</summary>
    readonly ConcurrentDictionary<string, string> numbers = [];

    (string Order, string Answer)? last;
    int requests;

    /// <summary>Whether the response to the request that the server handles now will be disturbed.</summary>
    bool isDisturbed;

    /// <param name="each">One of this many requests is disturbed.</param>
    public LossyProxy(Uri server, int each)
    {
        this.each = each;
        proxy.ForwardTo = server;
        proxy.Line = new(ChooseFault);
        proxy.ChangeReply = (path, answer) =>
        {
            lock (proxy.Requests) proxy.Requests.Clear(); // They contain the logs of whole battles.
            string order = $"{path} {numbers.GetValueOrDefault(path)}";
            if (last is var (same, before) && same == order && WithoutSeconds(before) != WithoutSeconds(answer))
                Wrong.Enqueue($"{order} was answered anew: {answer}");
            if (answer == "") Lost.Enqueue(path); // The server failed to store the change.
            last = isDisturbed ? (order, answer) : null;
            isDisturbed = false;
            // The game continues at the address in this file, so it must be the proxy's.
            return path.EndsWith("version.json", StringComparison.Ordinal)
                ? answer.Replace(server.AbsoluteUri, proxy.Address, StringComparison.Ordinal)
                : answer;
        };
    }

    public BadLine Line => proxy.Line!;

    /// <summary>Paths of the disturbed requests.</summary>
    public ConcurrentQueue<string> Lost { get; } = [];

    public ConcurrentQueue<string> Wrong { get; } = [];

    public ValueTask DisposeAsync() => proxy.DisposeAsync();

    LineFault ChooseFault(string path, string number)
    {
        numbers[path] = number;
        if (++requests % each > 0) return LineFault.None;
        Lost.Enqueue(path);
        var fault = faults[requests / each % faults.Length];
        isDisturbed = fault != LineFault.Undelivered;
        return fault;
    }

    /// <summary>
    /// The response without the remaining seconds of a mail, because these change from one response to the next.
    /// </summary>
    static string WithoutSeconds(string answer) => Seconds().Replace(answer, "");

    [GeneratedRegex("\"remain_time\":\\d+")]
    private static partial Regex Seconds();
}
