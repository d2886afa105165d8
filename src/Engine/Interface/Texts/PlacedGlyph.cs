namespace Fablemarch.Engine;

/// <summary>A letter of one font, ready to be drawn.</summary>
/// <param name="Scale">Share of the requested size at which it is drawn.</param>
/// <param name="Advance">Distance that the pen moves, as a share of the requested size.</param>
readonly record struct PlacedGlyph(FontFile? Font, int Glyph, float Scale, float Advance);
