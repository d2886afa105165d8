using SDL;
using static SDL.SDL3;

namespace Fablemarch.Desktop;

/// <summary>Why there is no game. Whoever has double-clicked it sees no terminal.</summary>
static unsafe class FatalMessage
{
    /// <param name="inBox">Where a player may wait for a window.</param>
    /// <returns>What the program ends with.</returns>
    public static int Say(string why, bool inBox)
    {
        Console.Error.WriteLine(why);
        if (inBox) SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, GameWindow.Title, why, null);
        return 2;
    }
}
