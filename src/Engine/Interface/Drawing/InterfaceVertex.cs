using System.Runtime.InteropServices;

namespace Fablemarch.Engine;

/// <summary>One corner of a drawn piece: 24 bytes, as the graphics card reads them.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct InterfaceVertex
{
    /// <summary>In units of the interface, from the lower left of the screen.</summary>
    public Vector2 At;

    /// <summary>On the page, from 0 to 1 and from the top.</summary>
    public Vector2 On;

    /// <summary>Multiplied by its own transparency.</summary>
    public uint Color;

    /// <summary>The layer of the page.</summary>
    public byte Layer;

    /// <summary>How often the page is to be halved to suit the size it is drawn at.</summary>
    public byte Level;

    /// <summary>255 takes the colour out of the picture.</summary>
    public byte Grey;

    /// <summary>Which of a page's colours holds the letter, from 1; 0 for a picture, which has them all.</summary>
    public byte Channel;
}
