namespace Fablemarch.Engine;

/// <summary>
/// Group of quads that fades as one picture: the window draws the quads to a separate picture and then draws that with
/// the layer's opacity.
/// </summary>
/// <param name="Group">Number of the layer; 0 for pieces that are drawn directly.</param>
public readonly record struct FadeLayer(int Group, float Alpha);
