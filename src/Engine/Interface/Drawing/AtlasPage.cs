namespace Fablemarch.Engine;

/// <summary>
/// Page of a texture atlas: one large picture that holds many small ones, either letters or pictures from files and
/// cameras.
/// </summary>
public sealed class AtlasPage
{
    /// <summary>
    /// Width and height of a page in pixels. With larger pages, more memory of the newest page would be unused.
    /// </summary>
    public const int PageSize = 1024;

    /// <summary>
    /// Number of sheets of letters on one page. Letters need no colour, so each of the page's four colour channels is a
    /// separate sheet.
    /// </summary>
    public const int Channels = 4;

    internal AtlasPage(bool letters) => Sheets = letters ? new(Channels) : null;

    /// <summary>
    /// For a page of letters, the opacity of each pixel for each used channel, top row first. Null for a page of
    /// pictures.
    /// </summary>
    public List<byte[]>? Sheets { get; }

    /// <summary>
    /// Range of rows that have changed since the window last copied the page and called <see cref="ResetChanges"/>.
    /// </summary>
    public (int From, int To) Changed { get; private set; }

    public void ResetChanges() => Changed = default;

    internal void MarkChanged(int from, int to) =>
        Changed = Changed.To == 0 ? (from, to) : (Math.Min(Changed.From, from), Math.Max(Changed.To, to));
}
