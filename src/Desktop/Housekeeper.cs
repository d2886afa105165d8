using System.Runtime.InteropServices;

namespace Fablemarch.Desktop;

/// <summary>
/// Gives the system back what loading has left behind. Steady frames make no garbage, so the collector would never come by
/// itself. It is done in the first calm frame, where it only makes a pause a little longer that there was anyway.
/// </summary>
sealed unsafe class Housekeeper
{
    const long BusyFrame = 256 << 10, WorthIt = 8 << 20, Scene = 64 << 20;

    // Only the C library of most Linux systems keeps freed memory until it is told.
    readonly delegate* unmanaged<nuint, int> trim = NativeLibrary.TryGetExport(NativeLibrary.GetMainProgramHandle(), "malloc_trim", out nint found) ? (delegate* unmanaged<nuint, int>)found : null;

    long seen, left;

    /// <param name="busy">Whether more loading is known to come.</param>
    public void AfterFrame(bool busy)
    {
        long made = GC.GetTotalAllocatedBytes() - seen;
        (seen, left) = (seen + made, left + made);
        if (busy || made >= BusyFrame) return;
        if (left >= Scene)
        {
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive);
            if (trim != null) trim(0);
        }
        else if (left >= WorthIt) GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: true, compacting: false); // As after a hero's model: whoever leafs on must not wait until the memory is fetched back.
        left = 0;
    }
}
