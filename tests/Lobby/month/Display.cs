using System.Diagnostics;
using Fablemarch.Desktop;

namespace Fablemarch.Lobby.Tests;

/// <summary>Runs the game in a real window, to find slow frames and measure memory.</summary>
sealed class Display : IDisposable
{
    const double Noticed = 100; // Milliseconds that a player notices.

    readonly GameWindow window = GameWindow.Open(new(1280, 720), played: false);
    readonly GameHost host;

    /// <summary>Whether a loading screen is visible. It stays for a moment after the scene is ready.</summary>
    static bool IsLoading => !GameMaster.Instance.isLoadingComplete || GameMaster.Instance.LoadingPanel is { Destroyed: false, Active: true };

    public Display(Loop loop)
    {
        BackgroundWorkers.Help(loop);
        host = new GameHost(loop, window, new AudioOutput(loop, unheard: true));
    }

    /// <summary>
    /// Runs one frame. Returns a description of the frame if a player would have noticed how long it took, otherwise null. Behind a loading screen
    /// nobody notices.
    /// </summary>
    /// <param name="isSeen">Whether the frame is drawn.</param>
    public string? Frame(float seconds, bool isSeen)
    {
        bool isLoading = IsLoading;
        long start = Stopwatch.GetTimestamp();
        var worked = Environment.CpuUsage.TotalTime;
        if (isSeen) host.Frame(seconds);
        else host.Advance(seconds);
        host.Finish();
        double took = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        // The time of all cores. Without it, other programs on a busy machine would make frames look slow.
        double work = (Environment.CpuUsage.TotalTime - worked).TotalMilliseconds;
        if (Math.Min(took, work) < Noticed || isLoading || IsLoading) return null;
        return $"a frame of {took:0} ms, {work:0} of work, in {GameMaster.Instance.LoadedScene}, {(UIViewManager.IsOpen ? UIViewManager.Instance.NowView() : "no view")}";
    }

    public void Dispose()
    {
        host.Dispose();
        window.Dispose();
    }
}
