using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text.Json;

namespace Fablemarch.Balance;

/// <summary>Several processes that play side by side.</summary>
static class Workers
{
    /// <summary>Plays them all; their outcomes come as tasks in the same order.</summary>
    public static Task<Outcome>[] Play(IReadOnlyList<Fight> fights, int jobs)
    {
        var waiting = new ConcurrentQueue<(Fight Fight, TaskCompletionSource<Outcome> Outcome)>(fights.Select(fight => (fight, new TaskCompletionSource<Outcome>())));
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
                await worker.StandardInput.WriteLineAsync(JsonSerializer.Serialize(next.Fight));
                await worker.StandardInput.FlushAsync();
                answer = await worker.StandardOutput.ReadLineAsync();
            }
            catch (IOException)
            {
                // It has ended: told below, as when it says nothing more.
            }
            if (answer == null)
            {
                worker.Dispose();
                worker = null;
            }
            next.Outcome.SetResult(answer != null ? JsonSerializer.Deserialize<Outcome>(answer)! : new(null, default, ["the game broke down"]));
        }
        worker?.StandardInput.Close(); // It ends when it has read everything.
    }

    internal static Process Begin() => Process.Start(new ProcessStartInfo(Environment.ProcessPath!, [typeof(Workers).Assembly.Location, Worker.Argument]) { RedirectStandardInput = true, RedirectStandardOutput = true })!;
}
