using System.Diagnostics;
using System.Runtime;
using System.Runtime.InteropServices;
using Fablemarch.Desktop;

namespace Fablemarch.Lobby.Tests;

/// <summary>Runs the game in a real window, to find slow frames and measure memory.</summary>
sealed partial class Display : IDisposable
{
    const double Noticed = 50; // Milliseconds that a player notices.

    const int ThreadClock = 3; // Number of the clock that counts the processor time of the calling thread.

    const long MuchGarbage = 4 << 20;

    readonly Loop loop;
    readonly GameWindow window = GameWindow.Open(new(1280, 720), played: false);
    readonly GameHost host;
    // Bytes allocated by this thread until the end of the last frame, and by the test since the last collection.
    long allocated, garbage;

    /// <summary>Whether a loading screen is visible. It stays for a moment after the scene is ready.</summary>
    static bool IsLoading =>
        !GameMaster.Instance.isLoadingComplete
        || GameMaster.Instance.LoadingPanel is { Destroyed: false, Active: true };

    public Display(Loop loop)
    {
        this.loop = loop;
        BackgroundWorkers.Help(loop);
        host = new GameHost(loop, window, new AudioOutput(loop, unheard: true));
    }

    /// <summary>
    /// Milliseconds for which the calling thread has run on a processor. On other systems than Linux, the time that has
    /// passed.
    /// </summary>
    static double Work
    {
        get
        {
            if (!OperatingSystem.IsLinux()) return Stopwatch.GetTimestamp() * 1000.0 / Stopwatch.Frequency;
            _ = ReadClock(ThreadClock, out var time);
            return time.Seconds * 1000.0 + time.Nanoseconds / 1e6;
        }
    }

    /// <summary>
    /// Runs one frame. Returns a description of the frame if a player would have noticed how long it took, otherwise
    /// null. Behind a loading screen nobody notices. Only the work of the game's thread counts: the test's server,
    /// other programs on a busy machine and the wait for pictures that are drawn without a graphics card would make
    /// frames look slow.
    /// </summary>
    /// <param name="isSeen">Whether the frame is drawn.</param>
    public string? Frame(float seconds, bool isSeen)
    {
        CollectOwnGarbage();
        bool isLoading = IsLoading;
        long start = Stopwatch.GetTimestamp();
        var compiled = JitInfo.GetCompilationTime(currentThread: true);
        var collected = GC.GetTotalPauseDuration();
        double begun = Work;
        host.Advance(seconds);
        if (loop.View.IsCovered) host.LoadOn(start);
        double advanced = Work;
        if (isSeen) host.Show();
        double shown = Work;
        host.Finish();
        allocated = GC.GetAllocatedBytesForCurrentThread();
        if (shown - begun < Noticed || isLoading || IsLoading) return null;
        compiled = JitInfo.GetCompilationTime(currentThread: true) - compiled;
        collected = GC.GetTotalPauseDuration() - collected;
        return $"a frame of {shown - begun:0} ms, {shown - advanced:0} for drawing, {compiled.TotalMilliseconds:0} for compiling code, "
            + $"{collected.TotalMilliseconds:0} for garbage, in {GameMaster.Instance.LoadedScene}, "
            + $"{(UIViewManager.IsOpen ? UIViewManager.Instance.NowView() : "no view")}";
    }

    /// <summary>
    /// Collects what the test has allocated between two frames. Otherwise a frame would have to do it.
    /// </summary>
    void CollectOwnGarbage()
    {
        garbage += GC.GetAllocatedBytesForCurrentThread() - allocated;
        if (garbage < MuchGarbage) return;
        garbage = 0;
        GC.Collect(1);
    }

    public void Dispose()
    {
        host.Dispose();
        window.Dispose();
    }

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int ReadClock(int clock, out TimeSpec time);

    readonly record struct TimeSpec(long Seconds, long Nanoseconds);
}
