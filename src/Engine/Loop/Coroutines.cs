namespace Fablemarch.Engine;

/// <summary>All running coroutines. They are continued in the order in which they were started.</summary>
sealed class Coroutines
{
    // Number of coroutines for which there is room at the start. Enough for a full battle.
    const int InitialCapacity = 256;

    readonly List<CoroutineRunner> all = new(InitialCapacity);
    readonly ReusablePool<CoroutineRunner> pool = new(InitialCapacity);
    readonly int[] begun = new int[3];
    readonly bool[] awaited = new bool[3];

    /// <summary>Whether a coroutine has ended, so that the list must be cleaned up.</summary>
    public bool Ended { private get; set; }

    public Coroutine Start(Component owner, IEnumerator<Wait> steps)
    {
        var runner = pool.Take();
        var routine = runner.Begin(owner, steps);
        all.Add(runner);
        runner.Continue();
        return routine;
    }

    public void Begin(LoopPhase phase) => begun[(int)phase]++;

    /// <summary>
    /// Registers that a coroutine waits for a phase. Returns how often the phase has begun; the wait ends when that
    /// number has grown.
    /// </summary>
    public int Await(LoopPhase phase)
    {
        awaited[(int)phase] = true;
        return begun[(int)phase];
    }

    public void Run(LoopPhase phase)
    {
        if (awaited[(int)phase]) ContinueAll(phase);
        if (Ended) DropEnded();
        Ended = false;
    }

    void ContinueAll(LoopPhase phase)
    {
        awaited[(int)phase] = false;
        int count = all.Count, now = begun[(int)phase];
        bool more = false;
        for (int i = 0; i < count; i++) more |= all[i].Run(phase, now);
        awaited[(int)phase] |= more;
    }

    /// <summary>Returns ended coroutines to the pool.</summary>
    void DropEnded()
    {
        int kept = 0;
        for (int i = 0; i < all.Count; i++)
        {
            if (all[i].Ended) pool.Return(all[i]);
            else all[kept++] = all[i];
        }
        all.RemoveRange(kept, all.Count - kept);
    }

    public void StopAll(Component owner)
    {
        int count = all.Count;
        for (int i = 0; i < count; i++)
            if (ReferenceEquals(all[i].Owner, owner)) all[i].Stop();
    }
}
