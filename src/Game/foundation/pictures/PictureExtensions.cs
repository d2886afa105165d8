namespace Fablemarch.Game;

static class PictureExtensions
{
    /// <summary>Moves the cut of a picture on. It stays near the start, where small steps count after hours as well.</summary>
    public static void Run(this Image image, Vector2 by)
    {
        var at = image.CutFrom + by;
        image.CutFrom = new(at.X % 1, at.Y % 1);
    }
}
