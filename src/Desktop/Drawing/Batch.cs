using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Fablemarch.Desktop;

/// <summary>Pieces of the interface on their way to the graphics card. Neighbours that show the same picture share a draw call.</summary>
sealed class Batch(Gpu gpu)
{
    /// <param name="Lays">Whether some of them come from the overlay.</param>
    public readonly record struct Call(object? Live, int First, int Count, bool Greys, bool Lays);

    readonly List<Corner> corners = new(4096);
    readonly List<Call> calls = new(16);

    public Mesh Mesh { get; } = gpu.Mesh(Marshal.SizeOf<Corner>(), ownIndices: false,
        (2, VertexAttribPointerType.Float, 0), (2, VertexAttribPointerType.Float, 8), (4, VertexAttribPointerType.UnsignedByte, 16), (4, VertexAttribPointerType.UnsignedByte, 20));

    public ReadOnlySpan<Call> Calls => CollectionsMarshal.AsSpan(calls);

    public void Clear()
    {
        corners.Clear();
        calls.Clear();
    }

    /// <summary>Answers the copies, which may still be moved.</summary>
    public Span<Corner> Add(ReadOnlySpan<Corner> more, object? live = null, bool greys = false, bool lays = false)
    {
        if (calls is [.., var last] && ReferenceEquals(last.Live, live)) calls[^1] = new(live, last.First, last.Count + more.Length / 4, last.Greys || greys, last.Lays || lays);
        else calls.Add(new(live, corners.Count / 4, more.Length / 4, greys, lays));
        corners.AddRange(more);
        return CollectionsMarshal.AsSpan(corners)[^more.Length..];
    }

    public void Send()
    {
        if (corners.Count > 0) gpu.Write<Corner>(Mesh, CollectionsMarshal.AsSpan(corners));
    }
}
