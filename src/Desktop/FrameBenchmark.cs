using System.Diagnostics;

namespace Fablemarch.Desktop;

/// <summary>Runs a scene as fast as possible and prints the time that each part of a frame takes.</summary>
static class FrameBenchmark
{
    const int WarmUpFrames = 200; // Number of frames that are drawn before the measurement.
    const int MeasuredFrames = 400; // Number of frames that are measured.

    /// <summary>Measures a scene and prints the result.</summary>
    /// <param name="at">Seconds into the scene at which the measurement begins, when everything has loaded.</param>
    public static void Run(GameHost host, string scene, float at)
    {
        for (float time = 0; time < at; time += 1 / 30f) host.Advance(1 / 30f);
        for (int i = 0; i < WarmUpFrames; i++)
        {
            host.Frame(1 / 60f);
            host.Finish();
        }
        double[] times = new double[MeasuredFrames];
        long[] garbage = new long[MeasuredFrames];
        int calls = 0;
        var worked = Environment.CpuUsage.TotalTime;
        for (int i = 0; i < MeasuredFrames; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
            host.Frame(1 / 60f);
            host.Finish();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            garbage[i] = GC.GetAllocatedBytesForCurrentThread() - before;
            calls = Math.Max(calls, host.DrawCalls);
        }
        double work = (Environment.CpuUsage.TotalTime - worked).TotalMilliseconds / MeasuredFrames;
        Array.Sort(times);
        Array.Sort(garbage);
        Console.WriteLine(
            FormattableString.Invariant(
                $"{scene}: {times[MeasuredFrames / 2]:0.0} ms a frame, the slowest tenth {times[MeasuredFrames * 9 / 10]:0.0}, the slowest {times[^1]:0.0}, {work:0.0} ms of work for all cores together, at most {calls} draw calls, {garbage[MeasuredFrames / 2]} bytes of garbage ({garbage.Sum() / MeasuredFrames} on average), {Environment.WorkingSet >> 20} MB"));
    }
}
