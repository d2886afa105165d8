namespace Fablemarch.Engine;

/// <summary>
/// The range that one piece takes up in the indices and vertices of a model. Most models have one piece; those of a giant are hit, greyed and burnt
/// separately.
/// </summary>
public readonly record struct SubMesh(string Name, int FirstIndex, int Indices, int FirstVertex, int Vertices);
