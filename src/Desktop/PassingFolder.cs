namespace Fablemarch.Desktop;

/// <summary>The game's files for one run, so that a picture neither sees nor changes what the player has.</summary>
sealed class PassingFolder : IDisposable
{
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("fablemarch");

    public string Path => folder.FullName;

    public void Dispose() => folder.Delete(recursive: true);
}
