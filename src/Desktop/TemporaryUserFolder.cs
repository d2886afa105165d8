namespace Fablemarch.Desktop;

/// <summary>The game's files for one run, so that a picture neither sees nor changes what the player has.</summary>
sealed class TemporaryUserFolder : IDisposable
{
    /// <summary>It is made with its first file: on a full disk the game goes on without any.</summary>
    public string Path { get; } = System.IO.Path.Combine(System.IO.Path.GetTempPath(), $"fablemarch-{Guid.NewGuid():N}");

    public void Dispose()
    {
        if (Directory.Exists(Path)) Directory.Delete(Path, recursive: true);
    }
}
