using System.Runtime;
using System.Runtime.InteropServices;

namespace Fablemarch.Desktop;

/// <summary>
/// Returns memory to the system after a scene or a screen was loaded. The garbage collector wouldn't run by itself,
/// because normal frames allocate nothing. Collections that stop the game run only behind a loading screen.
/// </summary>
sealed unsafe class MemoryTrimmer(Loop loop)
{
    // Bytes that a frame allocates when a screen is still opening. Idle frames allocate less.
    const long BusyFrameBytes = 256 << 10;
    // Bytes allocated since the last collection, below which no further collection runs while the game is idle.
    const long MinGarbageBytes = 8 << 20;
    // Bytes allocated since the last collection, below which the memory isn't compacted on a loading screen.
    const long SceneGarbageBytes = 32 << 20;

    /// <summary>
    /// FramesUntilIdle is the number of consecutive idle frames after which a new screen has finished opening. After
    /// FramesUntilLongRest frames the player stays on a screen, and a short delay is acceptable.
    /// </summary>
    const int FramesUntilIdle = 20, FramesUntilLongRest = 180;

    // Only the C library of most Linux systems keeps freed memory until it is told to return it.
    readonly delegate* unmanaged<nuint, int> trim = NativeLibrary.TryGetExport(NativeLibrary.GetMainProgramHandle(),
        "malloc_trim", out nint found)
        ? (delegate* unmanaged<nuint, int>)found
        : null;

    long seen, left, loaded; // Bytes allocated: in all, since the last collection, and since the game last rested.
    int calm;

    /// <summary>Whether freed memory still has to be returned to the system.</summary>
    public bool HasUntrimmedMemory { get; private set; }

    /// <summary>
    /// Whether the game has been idle for long enough to also free what the next scene will load again.
    /// </summary>
    public bool IsLongRest => calm >= FramesUntilLongRest;

    /// <summary>Collects unused memory if the last frames have allocated little. Call this after each frame.</summary>
    /// <param name="busy">Whether more loading is known to come.</param>
    /// <param name="mayTrim">
    /// Whether freed memory may be returned to the system. PERF: this takes 20 to 50 ms, and the next frame is slow as
    /// well, because the software driver needs its memory again.
    /// </param>
    public void AfterFrame(bool busy, bool mayTrim)
    {
        long made = CountGarbage();
        calm = busy || made >= BusyFrameBytes ? 0 : calm + 1;
        if (calm == 0) return;
        if (calm < FramesUntilIdle || (IsLongRest ? loaded : left) < MinGarbageBytes)
        {
            // PERF: in a frame of its own, as it would be felt together with a garbage collection.
            if (HasUntrimmedMemory && mayTrim) Trim();
            return;
        }
        if (IsLongRest)
        {
            loop.Meshes.FreeUnused(left: 2 << 20);
            loaded = 0;
        }
        // Runs in the background.
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false, compacting: false);
        HasUntrimmedMemory = trim != null;
        left = 0;
    }

    /// <summary>
    /// Compacts the memory if a scene was loaded since the last time. This stops the game for 30 to 90 ms, so it must
    /// be covered by a loading screen.
    /// </summary>
    public void Compact()
    {
        CountGarbage();
        if (left < SceneGarbageBytes) return;
        GCSettings.LargeObjectHeapCompactionMode = GCLargeObjectHeapCompactionMode.CompactOnce;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive);
        left = 0;
        if (trim != null) Trim();
    }

    void Trim()
    {
        trim(0);
        HasUntrimmedMemory = false;
    }

    /// <summary>Adds what was allocated since the last call, and returns it.</summary>
    long CountGarbage()
    {
        long made = GC.GetTotalAllocatedBytes() - seen;
        seen += made;
        left += made;
        loaded += made;
        return made;
    }
}
