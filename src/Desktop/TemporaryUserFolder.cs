namespace Fablemarch.Desktop;

/// <summary>
/// Temporary folder for the game's files during one run, as for a screenshot, so that the player's files aren't read or
/// changed.
/// </summary>
sealed class TemporaryUserFolder : IDisposable
{
    /// <summary>Path of the folder, which is created together with its first file.</summary>
    public string Path { get; } =
        System.IO.Path.Combine(System.IO.Path.GetTempPath(), $"fablemarch-{Guid.NewGuid():N}");

    public void Dispose()
    {
        if (Directory.Exists(Path)) Directory.Delete(Path, recursive: true);
    }
}
