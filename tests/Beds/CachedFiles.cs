using System.Collections.Concurrent;

namespace Fablemarch.Tests;

/// <summary>
/// The game's content. PERF: keeps all texts in memory, because each test reads hundreds of them again.
/// </summary>
sealed class CachedFiles : IFiles
{
    static readonly string[] texts = [".xml", ".json", ".csv", ".txt"];

    readonly LayeredFiles content = Boot.Content();
    readonly ConcurrentDictionary<string, byte[]?> known = [];

    public Stream? Open(string path)
    {
        if (!texts.Contains(Path.GetExtension(path))) return content.Open(path);
        return known.GetOrAdd(path, Read) is { } bytes ? new MemoryStream(bytes, writable: false) : null;
    }

    public IEnumerable<string> In(string folder) => content.In(folder);

    public IEnumerable<string> Folders(string folder) => content.Folders(folder);

    byte[]? Read(string path)
    {
        using var file = content.Open(path);
        if (file == null) return null;
        byte[] bytes = new byte[file.Length];
        file.ReadExactly(bytes);
        return bytes;
    }
}
