namespace Fablemarch.Desktop;

/// <summary>A folder for the game's files during one run, so that a picture neither sees nor changes those of the player.</summary>
sealed class TemporaryUserFolder : IDisposable
{
    /// <summary>Path of the folder. It is created with its first file, so on a full disk the game goes on without it.</summary>
    public string Path { get; } = System.IO.Path.Combine(System.IO.Path.GetTempPath(), $"fablemarch-{Guid.NewGuid():N}");

    public void Dispose()
    {
        if (Directory.Exists(Path)) Directory.Delete(Path, recursive: true);
    }
}
