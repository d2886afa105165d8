using System.Runtime;
using System.Runtime.InteropServices;

namespace Fablemarch.Desktop;

/// <summary>
/// Gives memory back to the system that loading has left behind. Steady frames make no garbage, so the garbage collector would never run by itself.
/// This is done in the first calm frame, where it only makes a pause a little longer that there was anyway.
/// </summary>
sealed unsafe class MemoryTrimmer(Loop loop)
{
    const long BusyFrame = 256 << 10, WorthIt = 8 << 20, Scene = 64 << 20;

    /// <summary>
    /// Numbers of calm frames in a row. After Rest, what was opened has finished moving. After LongRest the player stays where he is, and doesn't
    /// notice if a picture comes a little late.
    /// </summary>
    const int Rest = 20, LongRest = 180;

    // Only the C library of most Linux systems keeps freed memory until it is told to return it.
    readonly delegate* unmanaged<nuint, int> trim = NativeLibrary.TryGetExport(NativeLibrary.GetMainProgramHandle(), "malloc_trim", out nint found)
        ? (delegate* unmanaged<nuint, int>)found
        : null;

    long seen, left, scattered;
    int calm;

    /// <summary>Whether memory that was just freed still has to go back to the system.</summary>
    public bool HasUntrimmedMemory { get; private set; }

    /// <summary>Whether memory may be freed, too, that only the next place needs. Its loading screen hides that it has to be loaded again.</summary>
    public bool IsLongRest => calm >= LongRest;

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

    /// <summary>Compacts all memory, also large objects, whose gaps the garbage collector would keep.</summary>
    void MoveTogether()
    {
        loop.Meshes.FreeUnused(left: 2 << 20);
        GCSettings.LargeObjectHeapCompactionMode = GCLargeObjectHeapCompactionMode.CompactOnce;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive);
        HasUntrimmedMemory = trim != null;
        scattered = 0;
    }
}
