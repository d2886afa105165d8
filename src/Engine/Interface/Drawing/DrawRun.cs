namespace Fablemarch.Engine;

/// <summary>Pieces that can be drawn in one call.</summary>
/// <param name="Live">The live picture that they show, or null for the pages.</param>
/// <param name="Greys">Whether any of them loses its colours.</param>
public readonly record struct DrawRun(object? Live, int First, int Count, FadeLayer FadeLayer = default, bool Greys = false);
