using System.Globalization;
using SDL;

namespace Fablemarch.Desktop;

/// <summary>Size of a window, and whether it is a normal, maximized or full-screen window.</summary>
readonly record struct WindowShape(int Width, int Height, SDL_WindowFlags Fills = 0)
{
    public const SDL_WindowFlags Filling = SDL_WindowFlags.SDL_WINDOW_FULLSCREEN | SDL_WindowFlags.SDL_WINDOW_MAXIMIZED;

    const string SizeSetting = "window", StateSetting = "whole", FullScreenState = "screen", MaximizedState = "desk";

    /// <summary>Share of the desktop's size that a new window takes up.</summary>
    const float DesktopShare = 0.85f;

    /// <summary>
    /// The window's saved size and mode, from the player's settings. The size is 0 if nothing is saved.
    /// </summary>
    public static WindowShape Of(Settings settings)
    {
        SDL_WindowFlags fills = settings.Text(StateSetting) switch
        {
            FullScreenState => SDL_WindowFlags.SDL_WINDOW_FULLSCREEN,
            MaximizedState => SDL_WindowFlags.SDL_WINDOW_MAXIMIZED,
            _ => 0
        };
        return TryRead(settings.Text(SizeSetting), out var shape) ? shape with { Fills = fills } : new(0, 0, fills);
    }

    /// <summary>Reads the size of a window.</summary>
    /// <param name="text">A size such as 1280x720.</param>
    public static bool TryRead(string text, out WindowShape shape)
    {
        shape = default;
        if (text.Split('x') is not [var width, var height]) return false;
        if (!int.TryParse(width, CultureInfo.InvariantCulture, out int x) || x <= 0) return false;
        if (!int.TryParse(height, CultureInfo.InvariantCulture, out int y) || y <= 0) return false;
        shape = new(x, y);
        return true;
    }

    /// <summary>
    /// Returns the shape of a window that has changed. A window that fills the screen keeps the size that it had
    /// before.
    /// </summary>
    public WindowShape Follow(int width, int height, SDL_WindowFlags flags) =>
        (flags & Filling) == 0 ? new(width, height) : this with { Fills = flags & Filling };

    public void Keep(Settings settings)
    {
        settings.Save(SizeSetting, FormattableString.Invariant($"{Width}x{Height}"));
        settings.Save(StateSetting, StateName);
    }

    string StateName
    {
        get
        {
            if ((Fills & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0) return FullScreenState;
            return Fills != 0 ? MaximizedState : "";
        }
    }

    /// <summary>Adapts the size to a desktop. If it is 0 or doesn't fit, the default size is used.</summary>
    public WindowShape Within(int width, int height)
    {
        if (Width > 0 && Width <= width && Height <= height) return this;
        float unit = MathF.Min(width / 16f, height / 9f) * DesktopShare;
        return this with { Width = (int)(unit * 16), Height = (int)(unit * 9) };
    }
}
