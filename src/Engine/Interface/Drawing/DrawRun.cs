namespace Fablemarch.Engine;

/// <summary>Range of consecutive quads that can be drawn in one call.</summary>
/// <param name="Live">The live picture that they show; null for pictures on pages.</param>
/// <param name="Greys">Whether any of them is drawn without colour.</param>
public readonly record struct DrawRun(object? Live, int First, int Count, FadeLayer FadeLayer = default,
    bool Greys = false);
