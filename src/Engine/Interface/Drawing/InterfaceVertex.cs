using System.Runtime.InteropServices;

namespace Fablemarch.Engine;

/// <summary>Vertex of a quad of the interface, 24 bytes in the layout that the graphics card reads.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct InterfaceVertex
{
    /// <summary>Position on the screen in units of the interface, from the lower left.</summary>
    public Vector2 At;

    /// <summary>Texture coordinates on the atlas page, from 0 to 1 and from the top.</summary>
    public Vector2 On;

    /// <summary>Colour, already multiplied by its opacity.</summary>
    public uint Color;

    /// <summary>Index of the atlas page.</summary>
    public byte Layer;

    /// <summary>Mipmap level of the atlas page that suits the size at which the quad is drawn.</summary>
    public byte Level;

    /// <summary>255 draws the picture without colour, 0 with it.</summary>
    public byte Grey;

    /// <summary>Colour channel of the page that holds the letter, from 1; 0 for a picture.</summary>
    public byte Channel;
}
