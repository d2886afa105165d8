namespace Fablemarch.Engine;

/// <summary>
/// The range of indices and vertices that one piece of a model takes up. Most models have one piece. A giant has
/// several, so that each can flash, lose its colour or dissolve separately.
/// </summary>
public readonly record struct SubMesh(string Name, int FirstIndex, int Indices, int FirstVertex, int Vertices);
