using System.Runtime;
using System.Runtime.InteropServices;

namespace Fablemarch.Desktop;

/// <summary>
/// Gives the system back what loading has left behind. Steady frames make no garbage, so the collector would never come by
/// itself. It is done in the first calm frame, where it only makes a pause a little longer that there was anyway.
/// </summary>
sealed unsafe class MemoryTrimmer(Loop loop)
{
    const long BusyFrame = 256 << 10, WorthIt = 8 << 20, Scene = 64 << 20;

    /// <summary>So many calm frames in a row are a rest: by then what was opened has moved in. After a long one whoever plays
    /// stays where he is, and a picture that comes a little late is not seen.</summary>
    const int Rest = 20, LongRest = 180;

    // Only the C library of most Linux systems keeps freed memory until it is told.
    readonly delegate* unmanaged<nuint, int> trim = NativeLibrary.TryGetExport(NativeLibrary.GetMainProgramHandle(), "malloc_trim", out nint found)
        ? (delegate* unmanaged<nuint, int>)found
        : null;

    long seen, left, scattered;
    int calm;

    /// <summary>Whether what was just given up still has to go back to the system.</summary>
    public bool HasUntrimmedMemory { get; private set; }

    /// <summary>Whether also what only the next place needs may go: its loading screen covers how it comes back.</summary>
    public bool IsLongRest => calm >= LongRest;

    /// <param name="busy">Whether more loading is known to come.</param>
    /// <param name="isFight">Fights are calm too, but no time for tidying up.</param>
    public void AfterFrame(bool busy, bool isFight)
    {
        long made = GC.GetTotalAllocatedBytes() - seen;
        (seen, left, scattered) = (seen + made, left + made, scattered + made);
        calm = busy || made >= BusyFrame ? 0 : calm + 1;
        if (calm == 0) return;
        if (HasUntrimmedMemory) // PERF: in a frame of its own: together with the collector it would be felt.
        {
            trim(0);
            HasUntrimmedMemory = false;
            return;
        }
        if (!isFight && left >= Scene) GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive);
        else if (!isFight && IsLongRest && scattered >= WorthIt) MoveTogether();
        else if (left >= WorthIt) // As after a hero's model: whoever leafs on must not wait until the memory is fetched back.
        {
            if (calm < Rest && left < Scene / 2) return;
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: true, compacting: false);
        }
        HasUntrimmedMemory |= left >= WorthIt && trim != null;
        left = 0;
    }

    /// <summary>Large things too, whose holes the collector would keep.</summary>
    void MoveTogether()
    {
        loop.Meshes.FreeUnused(left: 2 << 20);
        GCSettings.LargeObjectHeapCompactionMode = GCLargeObjectHeapCompactionMode.CompactOnce;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive);
        HasUntrimmedMemory = trim != null;
        scattered = 0;
    }
}
