namespace Fablemarch.Desktop;

/// <summary>
/// Runs background work on half of the processor's cores. PERF: the others are needed at the same time to read a new
/// screen's pictures.
/// </summary>
static class BackgroundWorkers
{
    /// <summary>Uses at most half of the processors.</summary>
    static readonly TaskFactory free = new(new ConcurrentExclusiveSchedulerPair(TaskScheduler.Default,
        Math.Max(1, Environment.ProcessorCount / 2)).ConcurrentScheduler);

    public static void Help(Loop loop) => loop.RunInBackground = static work => free.StartNew(work);
}
