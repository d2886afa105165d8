using System.Runtime.InteropServices;

namespace Fablemarch.Engine;

/// <summary>One corner of a drawn piece: 24 bytes, as the graphics card reads them.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct InterfaceVertex
{
    /// <summary>Position on the screen in units of the interface, from the lower left.</summary>
    public Vector2 At;

    /// <summary>Position on the page, from 0 to 1 and from the top.</summary>
    public Vector2 On;

    /// <summary>Colour, already multiplied by its opacity.</summary>
    public uint Color;

    /// <summary>Index of the page.</summary>
    public byte Layer;

    /// <summary>How often the page is halved for the size at which the piece is drawn.</summary>
    public byte Level;

    /// <summary>255 draws the picture without colour, 0 with it.</summary>
    public byte Grey;

    /// <summary>Channel of the page that holds the letter, from 1; 0 for a picture.</summary>
    public byte Channel;
}
