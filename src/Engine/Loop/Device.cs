namespace Fablemarch.Engine;

/// <summary>
/// Properties of the machine on which the game runs, set by the window. Without a window they describe a fast desktop
/// computer.
/// </summary>
public sealed class Device
{
    /// <summary>Secret number of this machine. It never changes, and never leaves the machine.</summary>
    public string Id { get; set; } = "";

    /// <summary>
    /// Number by which older versions of the game identified this machine to every server. Empty if there was none.
    /// </summary>
    public string EarlierId { get; set; } = "";

    /// <summary>Charge of the battery from 0 to 1; below 0 if there is none.</summary>
    public float Battery { get; set; } = -1;

    public Network Network { get; set; } = Network.Wireless;

    /// <summary>Main memory in megabytes.</summary>
    public int Memory { get; set; } = 8192;

    /// <summary>
    /// Memory of the graphics card in megabytes; 0 without a graphics card. The size of a real card is not known, and
    /// counts as enough.
    /// </summary>
    public int GraphicsMemory { get; set; } = 2048;

    /// <summary>Speed of the processor in megahertz.</summary>
    public int ProcessorSpeed { get; set; } = 3000;

    /// <summary>Language of the player's system, in two letters.</summary>
    public string Language { get; set; } = "en";

    /// <summary>
    /// Maximum number of frames that the game draws in a second. The game sets it from the player's settings.
    /// </summary>
    public int FrameRate { get; set; } = 60;

    /// <summary>Opens a web page in the player's browser.</summary>
    public Action<string> Browse { get; set; } = delegate { };

    /// <summary>Whether the window is minimized or hidden. The game goes on.</summary>
    public bool Away { get; set; }
}
