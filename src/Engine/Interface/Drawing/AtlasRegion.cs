namespace Fablemarch.Engine;

/// <summary>
/// Area of a picture on an atlas page, in pixels from the upper left. It includes a border of <see cref="BorderWidth"/>
/// pixels around the picture.
/// </summary>
public readonly record struct AtlasRegion(int Page, int X, int Y, int Width, int Height)
{
    /// <summary>
    /// Minimum width of the border, which repeats the picture's outermost pixels. Without it, scaled pictures would
    /// show pixels of their neighbours.
    /// </summary>
    public const int BorderWidth = 4;

    /// <summary>
    /// Regions are aligned to a grid of this many pixels, so that they don't share pixels in the smaller copies of the
    /// page (mipmaps).
    /// </summary>
    internal const int Grid = Engine.AtlasPage.PageSize / AtlasAllocator.CellsPerSide;

    /// <summary>
    /// Size in one direction that a picture takes up on a page, with its border, after it was halved the given number
    /// of times.
    /// </summary>
    /// <param name="halved">How often the picture is halved before.</param>
    internal static int For(int pixels, int halved = 0)
    {
        int size = (pixels - 1 >> halved) + 1 + 2 * BorderWidth;
        return (size + Grid - 1) / Grid * Grid;
    }
}
