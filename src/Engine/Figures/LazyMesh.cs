using System.Runtime.CompilerServices;

namespace Fablemarch.Engine;

/// <summary>Something whose mesh is worked out after it was loaded: beside the game when somebody looks, else never. Whoever needs it earlier waits.</summary>
public abstract class LazyMesh : IAsset
{
    readonly Func<MeshData> build;
    Lazy<MeshData> mesh;

    private protected LazyMesh(Func<MeshData> build) => mesh = new(this.build = build);

    public bool IsBuilt => mesh.IsValueCreated;

    public ReadOnlySpan<MeshVertex> Vertices => mesh.Value.Vertices;

    public ReadOnlySpan<uint> Indices => mesh.Value.Indices;

    private protected MeshData Mesh => mesh.Value;

    /// <summary>The number of the last wish to look at it.</summary>
    internal int Wanted { get; set; }

    internal int Bytes => Vertices.Length * Unsafe.SizeOf<MeshVertex>() + Indices.Length * sizeof(uint);

    /// <summary>Lets go of the mesh until somebody wants it again.</summary>
    internal void Forget() => mesh = new(build);
}
