using System.Diagnostics;
using Fablemarch.Desktop;

namespace Fablemarch.Lobby.Tests;

/// <summary>A real window, for a life of which somebody wants to know what its player waits for and what his machine carries.</summary>
sealed class Display : IDisposable
{
    const double Noticed = 100; // In milliseconds.

    readonly GameWindow window = GameWindow.Open(new(1280, 720), played: false);
    readonly GameHost host;

    public Display(Loop loop)
    {
        BackgroundWorkers.Help(loop);
        host = new GameHost(loop, window, new AudioOutput(loop, unheard: true));
    }

    /// <summary>Lives through a frame. Answers what is to be said of it when a player would have noticed
    /// how long it took; behind a loading screen he does not.</summary>
    /// <param name="isSeen">Whether it is drawn.</param>
    public string? Frame(float seconds, bool isSeen)
    {
        bool isLoading = !GameMaster.Instance.isLoadingComplete;
        long start = Stopwatch.GetTimestamp();
        var worked = Environment.CpuUsage.TotalTime;
        if (isSeen) host.Frame(seconds);
        else host.Advance(seconds);
        host.Finish();
        double took = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        double work = (Environment.CpuUsage.TotalTime - worked).TotalMilliseconds; // Of all cores; others on a busy machine don't count.
        if (Math.Min(took, work) < Noticed || isLoading || !GameMaster.Instance.isLoadingComplete) return null;
        return $"a frame of {took:0} ms, {work:0} of work, in {GameMaster.Instance.LoadedScene}, {(UIViewManager.IsOpen ? UIViewManager.Instance.NowView() : "no view")}";
    }

    public void Dispose()
    {
        host.Dispose();
        window.Dispose();
    }
}
