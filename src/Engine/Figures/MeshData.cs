namespace Fablemarch.Engine;

/// <summary>
/// Vertices and triangles of a model or a stage. They are built on first access, so a battle without a window never
/// builds them.
/// </summary>
sealed class MeshData
{
    public readonly MeshVertex[] Vertices;
    public readonly uint[] Indices;
    public readonly SubMesh[] Pieces;
    public readonly float Height;

    public MeshData(MeshBuilder mesh, SubMesh[]? meshes = null)
    {
        Vertices = [.. mesh.Vertices];
        Indices = [.. mesh.Indices];
        Pieces = meshes ?? [];
        foreach (var vertex in Vertices) Height = MathF.Max(Height, vertex.Pos.Y);
    }
}
