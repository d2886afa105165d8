namespace Fablemarch.Engine;

/// <summary>A picture that is too large for a page, such as a backdrop. The window holds it only while it is shown, and only as large as it is shown.</summary>
public sealed class LargePicture(string file, int halved = 0)
{
    LargePicture? smaller;

    public string File => file;

    /// <summary>How often it is halved before it is drawn.</summary>
    public int Halved => halved;

    internal LargePicture At(int level) => level <= halved ? this : (smaller ??= new LargePicture(file, halved + 1)).At(level);
}
