namespace Fablemarch.Engine;

/// <summary>What the game may know of the machine that it runs on. The window fills it in; without one it is an able desktop that never sleeps.</summary>
public sealed class Device
{
    /// <summary>Tells it from all others, and stays the same.</summary>
    public string Id { get; set; } = "";

    /// <summary>From 0 to 1; below 0 where there is no battery.</summary>
    public float Battery { get; set; } = -1;

    public Network Network { get; set; } = Network.Local;

    /// <summary>In megabytes.</summary>
    public int Memory { get; set; } = 8192;

    /// <summary>In megabytes.</summary>
    public int GraphicsMemory { get; set; } = 2048;

    /// <summary>In megahertz.</summary>
    public int ProcessorSpeed { get; set; } = 3000;

    /// <summary>Two letters: what the player's system speaks.</summary>
    public string Language { get; set; } = "en";

    /// <summary>How many frames a second the game asks for at most.</summary>
    public int FrameRate { get; set; } = 60;

    /// <summary>Shows a page of the web in the player's own browser.</summary>
    public Action<string> Browse { get; set; } = delegate { };

    /// <summary>Whether the player has put the game aside. It goes on, but nobody sees it.</summary>
    public bool Away { get; set; }
}
