using System.Diagnostics;

namespace Fablemarch.Desktop;

/// <summary>Runs a scene as fast as possible and prints the time that each part of a frame takes.</summary>
static class FrameBenchmark
{
    const int WarmUp = 200, Frames = 400;

    /// <summary>Measures a scene and prints the result.</summary>
    /// <param name="at">Seconds into the scene at which the measurement begins, when everything has loaded.</param>
    public static void Run(GameHost host, string scene, float at)
    {
        for (float time = 0; time < at; time += 1 / 30f) host.Advance(1 / 30f);
        for (int i = 0; i < WarmUp; i++)
        {
            host.Frame(1 / 60f);
            host.Finish();
        }
        double[] times = new double[Frames];
        long[] garbage = new long[Frames];
        int calls = 0;
        var worked = Environment.CpuUsage.TotalTime;
        for (int i = 0; i < Frames; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
            host.Frame(1 / 60f);
            host.Finish();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            garbage[i] = GC.GetAllocatedBytesForCurrentThread() - before;
            calls = Math.Max(calls, host.DrawCalls);
        }
        double work = (Environment.CpuUsage.TotalTime - worked).TotalMilliseconds / Frames;
        Array.Sort(times);
        Array.Sort(garbage);
        Console.WriteLine(
            FormattableString.Invariant(
                $"{scene}: {times[Frames / 2]:0.0} ms a frame, the slowest tenth {times[Frames * 9 / 10]:0.0}, the slowest {times[^1]:0.0}, {work:0.0} ms of work for all cores together, at most {calls} draw calls, {garbage[Frames / 2]} bytes of garbage ({garbage.Sum() / Frames} on average), {Environment.WorkingSet >> 20} MB"));
    }
}
