using System.Runtime.CompilerServices;

namespace Fablemarch.Engine;

/// <summary>
/// An asset whose mesh is built later than the rest. <see cref="MeshCache"/> builds it in the background before a
/// window shows it; any earlier access builds it and waits.
/// </summary>
public abstract class LazyMesh : IAsset
{
    readonly Func<MeshData> build;
    Lazy<MeshData> mesh;

    private protected LazyMesh(Func<MeshData> build) => mesh = new(this.build = build);

    public bool IsBuilt => mesh.IsValueCreated;

    public ReadOnlySpan<MeshVertex> Vertices => mesh.Value.Vertices;

    public ReadOnlySpan<uint> Indices => mesh.Value.Indices;

    private protected MeshData Mesh => mesh.Value;

    /// <summary>Order of the last request for this mesh; a higher number is a later request.</summary>
    internal int Wanted { get; set; }

    internal int Bytes => Vertices.Length * Unsafe.SizeOf<MeshVertex>() + Indices.Length * sizeof(uint);

    /// <summary>Frees the mesh's memory. The next access builds the mesh again.</summary>
    internal void Forget() => mesh = new(build);
}
