namespace Fablemarch.Engine;

/// <summary>Properties that all vertices of a quad share: atlas page, colour, mipmap level and others.</summary>
public readonly record struct PieceStyle(int Page, uint Color, int Level = 0, bool Grey = false, object? Live = null,
    int Channel = 0);
