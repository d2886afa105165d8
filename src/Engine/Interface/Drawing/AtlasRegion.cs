namespace Fablemarch.Engine;

/// <summary>The area that a picture takes up on a page, in pixels from the upper left. The picture itself begins <see cref="Edge"/> pixels inside.</summary>
public readonly record struct AtlasRegion(int Page, int X, int Y, int Width, int Height)
{
    /// <summary>Least number of pixels around a picture that repeat its outermost ones. So scaling never mixes in its neighbours.</summary>
    public const int Edge = 4;

    /// <summary>Areas begin and end on a grid of so many pixels, so that each has whole pixels of its own in every halved copy of the page.</summary>
    internal const int Grid = Engine.AtlasPage.Side / AtlasAllocator.Side;

    /// <summary>Pixels of a page that a picture takes up in one direction.</summary>
    /// <param name="halved">How often the picture is halved before.</param>
    internal static int For(int pixels, int halved = 0) => ((pixels - 1 >> halved) + 1 + 2 * Edge + Grid - 1) / Grid * Grid;
}
