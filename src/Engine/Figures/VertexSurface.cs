namespace Fablemarch.Engine;

/// <summary>What is special about a vertex: part of the outline, takes a dye, ignores light, gleams, is lit softly.</summary>
[Flags]
public enum VertexSurface { None, Shell = 1, Dye = 2, Glow = 4, Metal = 8, Flat = 16 }
