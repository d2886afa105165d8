namespace Fablemarch.Engine;

/// <summary>What a model or a stage looks like. Built for whoever first looks: a fight without a window never does.</summary>
sealed class BuiltMesh
{
    public readonly MeshVertex[] Vertices;
    public readonly uint[] Indices;
    public readonly Piece[] Pieces;
    public readonly float Height;

    public BuiltMesh(MeshBuilder mesh, Piece[]? pieces = null)
    {
        (Vertices, Indices, Pieces) = ([.. mesh.Vertices], [.. mesh.Indices], pieces ?? []);
        foreach (var vertex in Vertices) Height = MathF.Max(Height, vertex.Pos.Y);
    }
}
