namespace Fablemarch.Desktop;

/// <summary>
/// Does work in the background that no frame should wait for. PERF: half of the cores is enough; a new screen's pictures need the others at the same
/// time.
/// </summary>
static class BackgroundWorkers
{
    static readonly TaskFactory free = new(new ConcurrentExclusiveSchedulerPair(TaskScheduler.Default,
        Math.Max(1, Environment.ProcessorCount / 2)).ConcurrentScheduler);

    public static void Help(Loop loop) => loop.RunInBackground = static work => free.StartNew(work);
}
