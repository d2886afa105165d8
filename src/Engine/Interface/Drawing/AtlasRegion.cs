namespace Fablemarch.Engine;

/// <summary>The room that a picture has on a page, in pixels from the upper left. The picture lies <see cref="Edge"/> within it.</summary>
public readonly record struct AtlasRegion(int Page, int X, int Y, int Width, int Height)
{
    /// <summary>So far at least a picture's outermost pixels go on round it: scaling never mixes in its neighbours.</summary>
    public const int Edge = 4;

    /// <summary>Spots begin and end on such a grid, so each has whole pixels of its own in every halved copy of the page.</summary>
    internal const int Grid = Engine.AtlasPage.Side / AtlasAllocator.Side;

    /// <summary>The room that so many pixels of a picture take.</summary>
    /// <param name="halved">How often it is halved before.</param>
    internal static int For(int pixels, int halved = 0) => ((pixels - 1 >> halved) + 1 + 2 * Edge + Grid - 1) / Grid * Grid;
}
