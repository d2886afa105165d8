namespace Fablemarch.Engine;

/// <summary>
/// Special surface of a vertex. Shell: belongs to the outline. Dye: takes the dye's colour. Glow: ignores light. Metal:
/// has highlights. Flat: has soft light without hard shadows.
/// </summary>
[Flags]
public enum VertexSurface { None, Shell = 1, Dye = 2, Glow = 4, Metal = 8, Flat = 16 }
