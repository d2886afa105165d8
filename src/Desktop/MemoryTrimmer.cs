using System.Runtime;
using System.Runtime.InteropServices;

namespace Fablemarch.Desktop;

/// <summary>
/// Returns memory to the system after a scene was loaded. The garbage collector wouldn't run by itself, because normal frames
/// allocate nothing. The work is done in a frame in which the game is idle.
/// </summary>
sealed unsafe class MemoryTrimmer(Loop loop)
{
    const long BusyFrame = 256 << 10, WorthIt = 8 << 20, Scene = 64 << 20;

    /// <summary>
    /// Rest is the number of consecutive idle frames after which a new screen has finished opening. After LongRest frames the player
    /// stays on a screen, and a short delay is acceptable.
    /// </summary>
    const int Rest = 20, LongRest = 180;

    // Only the C library of most Linux systems keeps freed memory until it is told to return it.
    readonly delegate* unmanaged<nuint, int> trim = NativeLibrary.TryGetExport(NativeLibrary.GetMainProgramHandle(), "malloc_trim", out nint found)
        ? (delegate* unmanaged<nuint, int>)found
        : null;

    long seen, left, scattered;
    int calm;

    /// <summary>Whether freed memory still has to be returned to the system.</summary>
    public bool HasUntrimmedMemory { get; private set; }

    /// <summary>Whether the game has been idle for long enough to also free what the next scene will load again.</summary>
    public bool IsLongRest => calm >= LongRest;

    /// <summary>Collects unused memory if the last frames have allocated little. Call this after each frame.</summary>
    /// <param name="busy">Whether more loading is known to come.</param>
    /// <param name="isFight">Whether a battle is shown. Its frames are calm, too, but it must not be disturbed.</param>
    public void AfterFrame(bool busy, bool isFight)
    {
        long made = GC.GetTotalAllocatedBytes() - seen;
        (seen, left, scattered) = (seen + made, left + made, scattered + made);
        calm = busy || made >= BusyFrame ? 0 : calm + 1;
        if (calm == 0) return;
        if (HasUntrimmedMemory) // PERF: in a frame of its own, as it would be felt together with a garbage collection.
        {
            trim(0);
            HasUntrimmedMemory = false;
            return;
        }
        if (!isFight && left >= Scene) GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive);
        else if (!isFight && IsLongRest && scattered >= WorthIt) MoveTogether();
        else if (left >= WorthIt) // As after a hero's model. It isn't compacted, so that a player who goes on to the next hero needn't wait for new memory.
        {
            if (calm < Rest && left < Scene / 2) return;
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: true, compacting: false);
        }
        HasUntrimmedMemory |= left >= WorthIt && trim != null;
        left = 0;
    }

    /// <summary>Runs a compacting garbage collection, including large objects.</summary>
    void MoveTogether()
    {
        loop.Meshes.FreeUnused(left: 2 << 20);
        GCSettings.LargeObjectHeapCompactionMode = GCLargeObjectHeapCompactionMode.CompactOnce;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive);
        HasUntrimmedMemory = trim != null;
        scattered = 0;
    }
}
