namespace Fablemarch.Desktop;

/// <summary>
/// Caches the files of short sounds that are played often, such as blows and buttons. They stay compressed and are
/// decoded while they play.
/// </summary>
sealed class SoundFiles(IFiles files)
{
    // Bytes of the largest file that is kept, and of all of them together.
    const int LargestKeptFile = 100_000, MostKeptBytes = 2_000_000;

    readonly Dictionary<string, byte[]> known = new(256);
    int held;

    public byte[] Of(string name)
    {
        if (known.TryGetValue(name, out byte[]? file)) return file;
        using var stream = files.Open(name) ?? throw new FormatException("it is gone");
        file = new byte[stream.Length];
        stream.ReadExactly(file);
        if (file.Length > LargestKeptFile) return file;
        if (held > MostKeptBytes)
        {
            known.Clear();
            held = 0;
        }
        held += file.Length;
        return known[name] = file;
    }
}
