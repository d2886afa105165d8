namespace Fablemarch.Engine;

/// <param name="Scale">Its share of the size asked for.</param>
/// <param name="Advance">How far the pen moves, in shares of the size asked for.</param>
readonly record struct PlacedGlyph(FontFile? Font, int Glyph, float Scale, float Advance);
