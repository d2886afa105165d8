using System.Diagnostics;

namespace Fablemarch.Tests;

/// <summary>What happens to a request, or to its reply, on the way between game and server.</summary>
public enum LineFault
{
    None,

    /// <summary>The connection breaks before the server gets the request.</summary>
    Undelivered,

    /// <summary>The server answers, but the connection breaks before the reply.</summary>
    ReplyLost,

    /// <summary>The connection breaks in the middle of the reply.</summary>
    ReplyCut,

    /// <summary>
    /// The connection stays open for a minute, but no reply comes over it. So it is if a router restarts.
    /// </summary>
    Silence,

    /// <summary>The server needs long for the request, also if the game repeats it meanwhile.</summary>
    LateReply,
}

/// <summary>
/// Disturbs requests on their way to a <see cref="FakeServer"/>. Its time is the game's, so no test waits for it.
/// </summary>
/// <param name="chooseFault">
/// Returns the fault of a request with this path and number. Server threads call it, and once for each attempt.
/// </param>
public sealed class BadLine(Func<string, string, LineFault> chooseFault)
{
    const float SilenceLength = 60; // Seconds.

    /// <summary>
    /// Real milliseconds that each frame gives the server during a silence, to answer the repeated request.
    /// </summary>
    const int Moment = 2;

    /// <summary>Longest real time for which the test waits for the server.</summary>
    static readonly TimeSpan patience = TimeSpan.FromSeconds(5);

    readonly List<(double Due, bool IsSilent, TaskCompletionSource Gate)> held = [];
    readonly Dictionary<string, double> delayed = []; // Time of the reply, by path and number of the request.
    double now;

    /// <summary>Ends when all requests so far are answered.</summary>
    Task open = Task.CompletedTask;

    /// <summary>Seconds by which <see cref="LineFault.LateReply"/> delays a reply.</summary>
    public float Delay { get; set; } = 12;

    /// <summary>Whether all requests so far are answered.</summary>
    public bool IsIdle => open.IsCompleted;

    /// <summary>Lets game time pass, and releases the replies that are due by now.</summary>
    public void Advance(float seconds)
    {
        lock (held)
        {
            now += seconds;
            foreach (var reply in held)
                if (reply.Due <= now) reply.Gate.TrySetResult();
            held.RemoveAll(reply => reply.Due <= now);
        }
    }

    /// <summary>
    /// Waits until all requests are answered, or until a reply is held back. Time must pass then until it comes or the
    /// game repeats the request.
    /// </summary>
    /// <param name="replies">The replies to the newest requests.</param>
    public void WaitFor(Task replies)
    {
        open = Task.WhenAll(open, replies);
        long start = Stopwatch.GetTimestamp();
        while (!open.IsCompleted && !IsHolding(silently: false) && Stopwatch.GetElapsedTime(start) < patience)
            open.Wait(Moment);
        if (IsHolding(silently: true)) open.Wait(Moment);
    }

    internal LineFault ChooseFault(string path, string number)
    {
        lock (held)
            if (delayed.ContainsKey(path + number)) return LineFault.LateReply;
        return chooseFault(path, number);
    }

    /// <summary>Waits until the silent connection breaks, or until the game gives it up.</summary>
    internal Task HoldSilent(CancellationToken givenUp)
    {
        lock (held) return Hold(now + SilenceLength, isSilent: true, givenUp);
    }

    /// <summary>
    /// Waits until the server has finished the request with this path and number. Some requests have no number.
    /// </summary>
    internal Task HoldLate(string path, string number, CancellationToken givenUp)
    {
        lock (held)
        {
            if (!delayed.TryGetValue(path + number, out double due)) delayed[path + number] = due = now + Delay;
            return Hold(due, isSilent: false, givenUp);
        }
    }

    async Task Hold(double due, bool isSilent, CancellationToken givenUp)
    {
        // Without this option, the reply would be written while the lock is held.
        var gate = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        held.Add((due, isSilent, gate));
        await using var end = givenUp.Register(() => gate.TrySetResult());
        await gate.Task;
        lock (held) held.RemoveAll(reply => reply.Gate == gate);
    }

    bool IsHolding(bool silently)
    {
        lock (held) return held.Exists(reply => reply.IsSilent || !silently);
    }
}
