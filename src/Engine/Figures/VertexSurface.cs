namespace Fablemarch.Engine;

/// <summary>
/// What is special about a vertex. Shell: belongs to the outline. Dye: takes the dye's colour. Glow: ignores light. Metal: shines. Flat: is softly
/// lit.
/// </summary>
[Flags]
public enum VertexSurface { None, Shell = 1, Dye = 2, Glow = 4, Metal = 8, Flat = 16 }
