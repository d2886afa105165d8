namespace Fablemarch.Engine;

/// <summary>One large picture that holds many small ones. Either letters, or pictures from files and cameras.</summary>
public sealed class AtlasPage
{
    /// <summary>Small enough that little of the last one stays empty.</summary>
    public const int Side = 1024;

    /// <summary>Letters have no colours of their own: so many sheets of them share a page, each as one of its colours.</summary>
    public const int Channels = 4;

    internal AtlasPage(bool letters) => Sheets = letters ? new(Channels) : null;

    /// <summary>On a page of letters how much each pixel is covered, top row first, for each of its channels that is in use.</summary>
    public List<byte[]>? Sheets { get; }

    /// <summary>The rows that have changed since the window last took the page.</summary>
    public (int From, int To) Changed { get; private set; }

    public void Taken() => Changed = default;

    internal void Touch(int from, int to) => Changed = Changed.To == 0 ? (from, to) : (Math.Min(Changed.From, from), Math.Max(Changed.To, to));
}
