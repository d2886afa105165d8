using System.Runtime.InteropServices;

namespace Fablemarch.Desktop;

/// <summary>
/// Collects quads of the interface and sends them to the graphics card. Consecutive quads with the same texture share a
/// draw call.
/// </summary>
sealed class DrawBatch(Gpu gpu)
{
    /// <summary>Quads that are drawn together.</summary>
    /// <param name="Pages">Texture of pages that they show, if they don't show a live picture.</param>
    /// <param name="Lays">Whether some of them show the <see cref="Overlay"/>.</param>
    public readonly record struct Call(object? Live, int Pages, int First, int Count, bool Greys, bool Lays);

    readonly List<InterfaceVertex> vertices = new(4096);
    readonly List<Call> calls = new(16);

    public Mesh Mesh { get; } = gpu.CreateMesh(Marshal.SizeOf<InterfaceVertex>(), ownIndices: false,
        (2, VertexAttribPointerType.Float, 0), (2, VertexAttribPointerType.Float, 8),
        (4, VertexAttribPointerType.UnsignedByte, 16), (4, VertexAttribPointerType.UnsignedByte, 20));

    public ReadOnlySpan<Call> Calls => CollectionsMarshal.AsSpan(calls);

    public void Clear()
    {
        vertices.Clear();
        calls.Clear();
    }

    /// <summary>Adds quads. Returns the copied vertices, which the caller may still change.</summary>
    public Span<InterfaceVertex> Add(ReadOnlySpan<InterfaceVertex> more, object? live = null, bool greys = false)
    {
        int first = vertices.Count;
        vertices.AddRange(more);
        var copies = CollectionsMarshal.AsSpan(vertices)[first..];
        if (live != null) Show(live, 0, first / 4, more.Length / 4, greys);
        else
            for (int i = 0; i < copies.Length; i += 4)
            {
                var (texture, layer) = AtlasTextures.PlaceOf(copies[i].Layer);
                foreach (ref var vertex in copies.Slice(i, 4)) vertex.Layer = (byte)layer;
                Show(null, texture, (first + i) / 4, 1, greys);
            }
        return copies;
    }

    /// <summary>
    /// Adds a quad that shows a part of the <see cref="Overlay"/>. It shares the draw call of the quads before it.
    /// </summary>
    public void Lay(ReadOnlySpan<InterfaceVertex> piece)
    {
        vertices.AddRange(piece);
        Show(null, calls is [.., { Live: null } last] ? last.Pages : 0, vertices.Count / 4 - 1, 1, lays: true);
    }

    void Show(object? live, int pages, int first, int count, bool greys = false, bool lays = false)
    {
        if (calls is [.., var last] && ReferenceEquals(last.Live, live) && last.Pages == pages)
            calls[^1] = last with { Count = last.Count + count, Greys = last.Greys || greys, Lays = last.Lays || lays };
        else calls.Add(new(live, pages, first, count, greys, lays));
    }

    public void Send()
    {
        if (vertices.Count > 0) gpu.Write<InterfaceVertex>(Mesh, CollectionsMarshal.AsSpan(vertices));
    }
}
