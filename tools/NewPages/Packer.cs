/*
 * Turns each direct subfolder of the source into one zip archive with the folder's name, and
 * writes two lists beside them: one with hashes and needs, one with sizes. Write packs and hashes
 * folder by folder, in ordinal order, and checks the needs only when all names are known. If a
 * need is wrong, it therefore throws after the archives are on disk, but before it writes either
 * list.
 */
using System.IO.Compression;
using System.Security.Cryptography;
using System.Text.Json;

namespace Fablemarch.NewPages;

/// <summary>
/// Packs new content for players who have the game already. Each folder becomes one pack, with paths as the game asks
/// for them. A file "needs.txt" names the packs on which it depends. Equal content gives equal bytes.
/// </summary>
static class Packer
{
    const string Needs = "needs.txt", List = "AssetBundles", Sizes = "filesize.json";
    /// <summary>
    /// A zip stores a time for each entry. The time of packing would change the bytes, and with
    /// them the hash, though the content is equal.
    /// </summary>
    static readonly DateTimeOffset AnyDay = new(2026, 1, 1, 0, 0, 0, TimeSpan.Zero);

    public static int Write(string source, string target)
    {
        Directory.CreateDirectory(target);
        var packs = new List<PackEntry>();
        var sizes = new List<(string Name, long Size)>();
        foreach (string folder in Directory.GetDirectories(source).Order(StringComparer.Ordinal))
        {
            string name = Path.GetFileName(folder), file = Path.Combine(target, name),
                needs = Path.Combine(folder, Needs);
            // Must have returned before the file is hashed and measured: the archive writes its
            // table of contents only when it is disposed.
            Pack(folder, file);
            packs.Add(
                new(name, HashOf(file),
                    File.Exists(needs)
                        ? File.ReadAllText(needs).Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)
                        : []));
            sizes.Add((name, new FileInfo(file).Length));
        }
        foreach (var pack in packs)
            if (pack.Needs.FirstOrDefault(need => packs.TrueForAll(other => other.Name != need)) is { } missing)
                throw new FormatException($"{pack.Name} needs {missing}, which is no pack");
        File.WriteAllText(Path.Combine(target, List), PackList.Write(packs));
        File.WriteAllText(Path.Combine(target, Sizes),
            JsonSerializer.Serialize(new { TotalSize = sizes.Sum(one => one.Size),
                fileSizeList = sizes.Select(one => new { id = one.Name, size = one.Size }) }));
        return packs.Count;
    }

    static void Pack(string folder, string file)
    {
        using var archive = new ZipArchive(File.Create(file), ZipArchiveMode.Create);
        foreach (string path in Directory.GetFiles(folder, "*", SearchOption.AllDirectories)
            .Order(StringComparer.Ordinal))
        {
            string inside = Path.GetRelativePath(folder, path).Replace('\\', '/');
            // Compares the whole relative path, so only the file at the top is left out;
            // "texts/needs.txt" would be packed.
            if (inside == Needs) continue;
            var entry = archive.CreateEntry(inside);
            entry.LastWriteTime = AnyDay;
            using var to = entry.Open();
            using var from = File.OpenRead(path);
            from.CopyTo(to);
        }
    }

    static UInt128 HashOf(string file)
    {
        using var stream = File.OpenRead(file);
        // Keeps the first 16 of the 32 bytes.
        return System.Buffers.Binary.BinaryPrimitives.ReadUInt128BigEndian(SHA256.HashData(stream));
    }
}
