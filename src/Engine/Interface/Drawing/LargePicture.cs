namespace Fablemarch.Engine;

/// <summary>
/// Picture that is too large for an atlas page, such as a backdrop. The window keeps it in memory only while it is
/// visible, at the resolution at which it is shown.
/// </summary>
public sealed class LargePicture(string file, int halved = 0)
{
    LargePicture? smaller;

    public string File => file;

    /// <summary>Number of times by which width and height are halved before the picture is drawn.</summary>
    public int Halved => halved;

    internal LargePicture At(int level) =>
        level <= halved ? this : (smaller ??= new LargePicture(file, halved + 1)).At(level);
}
