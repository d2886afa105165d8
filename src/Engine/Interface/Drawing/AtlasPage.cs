namespace Fablemarch.Engine;

/// <summary>One large picture that holds many small ones: either letters, or pictures from files and cameras.</summary>
public sealed class AtlasPage
{
    /// <summary>Width and height of a page in pixels. Small enough that little of the last page stays empty.</summary>
    public const int Side = 1024;

    /// <summary>Number of sheets of letters that share a page. Letters have no colours, so each sheet is one of the page's colour channels.</summary>
    public const int Channels = 4;

    internal AtlasPage(bool letters) => Sheets = letters ? new(Channels) : null;

    /// <summary>For a page of letters how much each pixel is covered, top row first, for each channel in use. Null for a page of pictures.</summary>
    public List<byte[]>? Sheets { get; }

    /// <summary>The rows that have changed since the window last called <see cref="Taken"/>.</summary>
    public (int From, int To) Changed { get; private set; }

    public void Taken() => Changed = default;

    internal void Touch(int from, int to) => Changed = Changed.To == 0 ? (from, to) : (Math.Min(Changed.From, from), Math.Max(Changed.To, to));
}
