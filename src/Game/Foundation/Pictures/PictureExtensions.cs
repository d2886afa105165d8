namespace Fablemarch.Game;

static class PictureExtensions
{
    /// <summary>
    /// Scrolls the visible part of an image. The offset wraps around at the image's size, because large values would
    /// lose precision.
    /// </summary>
    public static void Run(this Image image, Vector2 by)
    {
        var at = image.CutFrom + by;
        image.CutFrom = new(at.X % 1, at.Y % 1);
    }
}
