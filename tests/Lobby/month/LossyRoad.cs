using System.Collections.Concurrent;
using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

/// <summary>The way to the server, on which answers get lost. Whoever asks for the very same
/// again at once has to hear the same: nothing counts twice.</summary>
sealed partial class LossyRoad : IAsyncDisposable
{
    const int Kept = 20;

    readonly PuppetServer line = new();
    (string Order, string Answer)? lost;
    int answers;

    /// <param name="each">Of so many answers one gets lost.</param>
    public LossyRoad(Uri server, int each)
    {
        line.Behind = server;
        line.Spoil = (path, answer) =>
        {
            string order;
            lock (line.Asked)
            {
                order = line.Asked.FindLast(one => one.StartsWith($"{path} ", StringComparison.Ordinal))!; // Several may ask at once.
                if (line.Asked.Count > Kept) line.Asked.RemoveRange(0, Kept / 2); // Among them are the logs of whole battles.
            }
            if (lost is var (same, before) && same == order && Lasting(before) != Lasting(answer)) Wrong.Enqueue($"{order} was answered anew: {answer}");
            if (answer == "") Lost.Enqueue(path); // The server could not keep it.
            lost = ++answers % each == 0 ? (order, answer) : null;
            // The game goes on where that says.
            if (lost == null)
                return path.EndsWith("version.json", StringComparison.Ordinal)
                    ? answer.Replace(server.AbsoluteUri, line.Address, StringComparison.Ordinal)
                    : answer;
            Lost.Enqueue(path);
            return null;
        };
    }

    /// <summary>What was asked for.</summary>
    public ConcurrentQueue<string> Lost { get; } = [];

    public ConcurrentQueue<string> Wrong { get; } = [];

    public ValueTask DisposeAsync() => line.DisposeAsync();

    /// <summary>Without the seconds that a letter still stays: they go on meanwhile.</summary>
    static string Lasting(string answer) => Seconds().Replace(answer, "");

    [GeneratedRegex("\"remain_time\":\\d+")]
    private static partial Regex Seconds();
}
