using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text.Json;

namespace Fablemarch.Balance;

/// <summary>Plays battles in several processes at the same time.</summary>
static class Workers
{
    /// <summary>Plays all battles. The outcomes come as tasks in the order of the battles.</summary>
    public static Task<Outcome>[] Play(IReadOnlyList<Fight> fights, int jobs)
    {
        var waiting = new ConcurrentQueue<(Fight Fight, TaskCompletionSource<Outcome> Outcome)>(fights.Select(fight =>
            (fight, new TaskCompletionSource<Outcome>())));
        Task<Outcome>[] outcomes = [.. waiting.Select(one => one.Outcome.Task)];
        for (int i = 0; i < Math.Min(jobs, fights.Count); i++) _ = Task.Run(() => Work(waiting));
        return outcomes;
    }

    static async Task Work(ConcurrentQueue<(Fight Fight, TaskCompletionSource<Outcome> Outcome)> waiting)
    {
        Process? worker = null;
        while (waiting.TryDequeue(out var next))
        {
            worker ??= Begin();
            string? answer = null;
            try
            {
                answer = await Ask(worker, next.Fight);
            }
            catch (IOException)
            {
                // The process has ended. This is reported below, as for one that no longer answers.
            }
            if (answer == null)
            {
                worker.Dispose();
                worker = null;
            }
            next.Outcome.SetResult(
                answer != null
                    ? JsonSerializer.Deserialize<Outcome>(answer)!
                    : new(null, default, ["the game broke down"]));
        }
        worker?.StandardInput.Close(); // The process ends when it has read everything.
    }

    /// <summary>Plays one battle, for cases in which each depends on the one before.</summary>
    public static async Task<Outcome> Play(Process worker, Fight fight) =>
        JsonSerializer.Deserialize<Outcome>(await Ask(worker, fight) ?? throw new IOException("the game broke down"))!;

    static async Task<string?> Ask(Process worker, Fight fight)
    {
        await worker.StandardInput.WriteLineAsync(JsonSerializer.Serialize(fight));
        await worker.StandardInput.FlushAsync();
        return await worker.StandardOutput.ReadLineAsync();
    }

    internal static Process Begin() =>
        Process.Start(
            new ProcessStartInfo(Environment.ProcessPath!, [typeof(Workers).Assembly.Location, Worker.Argument])
            {
                RedirectStandardInput = true, RedirectStandardOutput = true
            })!;
}
