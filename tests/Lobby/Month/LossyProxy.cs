using System.Collections.Concurrent;
using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// A proxy in front of the server that loses responses. A request that is repeated right after its response was lost
/// must get the same response, so that nothing counts twice.
/// </summary>
sealed partial class LossyProxy : IAsyncDisposable
{
    const int Kept = 20;

    readonly FakeServer line = new();
    (string Order, string Answer)? lost;
    int answers;

    /// <param name="each">One of this many responses is lost.</param>
    public LossyProxy(Uri server, int each)
    {
        line.ForwardTo = server;
        line.ChangeReply = (path, answer) =>
        {
            string order;
            lock (line.Requests)
            {
                // Several requests may be open at once.
                order = line.Requests.FindLast(text => text.StartsWith($"{path} ", StringComparison.Ordinal))!;
                // The list also holds the logs of whole battles, so it would take much memory.
                if (line.Requests.Count > Kept) line.Requests.RemoveRange(0, Kept / 2);
            }
            if (lost is var (same, before) && same == order && WithoutSeconds(before) != WithoutSeconds(answer))
                Wrong.Enqueue($"{order} was answered anew: {answer}");
            if (answer == "") Lost.Enqueue(path); // The server failed to store the change.
            lost = ++answers % each == 0 ? (order, answer) : null;
            // The game continues at the address in this file, so it must be the proxy's.
            if (lost == null)
                return path.EndsWith("version.json", StringComparison.Ordinal)
                    ? answer.Replace(server.AbsoluteUri, line.Address, StringComparison.Ordinal)
                    : answer;
            Lost.Enqueue(path);
            return null;
        };
    }

    /// <summary>Paths of the requests whose response was lost.</summary>
    public ConcurrentQueue<string> Lost { get; } = [];

    public ConcurrentQueue<string> Wrong { get; } = [];

    public ValueTask DisposeAsync() => line.DisposeAsync();

    /// <summary>
    /// The response without the remaining seconds of a mail, because these change from one response to the next.
    /// </summary>
    static string WithoutSeconds(string answer) => Seconds().Replace(answer, "");

    [GeneratedRegex("\"remain_time\":\\d+")]
    private static partial Regex Seconds();
}
