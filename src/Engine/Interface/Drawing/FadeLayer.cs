namespace Fablemarch.Engine;

/// <summary>A layer that fades as one picture: its pieces are drawn together, and the result is then laid over the rest.</summary>
/// <param name="Group">Number of the layer; 0 for pieces that are drawn directly.</param>
public readonly record struct FadeLayer(int Group, float Alpha);
