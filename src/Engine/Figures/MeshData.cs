namespace Fablemarch.Engine;

/// <summary>Geometry of a model or a stage. It is built when first needed: a battle without a window never does.</summary>
sealed class MeshData
{
    public readonly MeshVertex[] Vertices;
    public readonly uint[] Indices;
    public readonly SubMesh[] Pieces;
    public readonly float Height;

    public MeshData(MeshBuilder mesh, SubMesh[]? meshes = null)
    {
        (Vertices, Indices, Pieces) = ([.. mesh.Vertices], [.. mesh.Indices], meshes ?? []);
        foreach (var vertex in Vertices) Height = MathF.Max(Height, vertex.Pos.Y);
    }
}
