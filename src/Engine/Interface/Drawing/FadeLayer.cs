namespace Fablemarch.Engine;

/// <summary>What fades as one picture: its pieces are drawn together, and that picture is then laid over the others.</summary>
/// <param name="Group">Tells one from the next; 0 for what is drawn straight away.</param>
public readonly record struct FadeLayer(int Group, float Alpha);
