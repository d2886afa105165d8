namespace Fablemarch.Engine;

/// <summary>What a piece of a model takes up in its lists. Most have one; a giant's pieces are hit, greyed and burnt each for itself.</summary>
public readonly record struct SubMesh(string Name, int FirstIndex, int Indices, int FirstVertex, int Vertices);
