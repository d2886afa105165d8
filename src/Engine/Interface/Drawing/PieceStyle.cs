namespace Fablemarch.Engine;

/// <summary>What all corners of a piece have in common.</summary>
public readonly record struct PieceStyle(int Page, uint Color, int Level = 0, bool Grey = false, object? Live = null, int Channel = 0);
