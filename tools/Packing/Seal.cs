/*
 * Makes and checks the signature of a Mac program. Of lists the hashes of the files around the
 * program; Sign then puts a block behind the program's code with hashes of its pages, of
 * Info.plist and of that list, so both must be final before Sign is called. Flaws reads the same
 * block back, so a changed offset in one method needs the same change in the other. Numbers in the
 * program's header are little-endian and go through BitConverter; those in the signature are
 * big-endian and go through Words and Word.
 */
using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;
using System.Xml.Linq;

namespace Fablemarch.Packing;

/// <summary>
/// Signs a Mac application without a signer. By this signature a Mac sees that the application is complete, and lets
/// its owner open it anyway. If it doesn't cover all files around the program, the application counts as "damaged". The
/// program vouches for Info.plist and for a list of all other files.
/// </summary>
static class Seal
{
    const int Segment = 0x19, Signature = 0x1D; // Commands in the header of a Mac program.
    /// <summary>
    /// Page is the unit that is hashed, MemoryPage the one to which a segment's size in memory is
    /// rounded up.
    /// </summary>
    const int Page = 4096, Hash = SHA256.HashSizeInBytes, MemoryPage = 0x4000;
    /// <summary>
    /// Header counts the bytes of the directory before the name: 9 words, 4 single bytes and 12
    /// words, 36 + 4 + 48 = 88. Blobs is where the first blob begins: after 3 words, and a kind and
    /// an offset for each of 3 blobs, 12 + 24 = 36.
    /// </summary>
    const int Header = 88, Blobs = 12 + 3 * 8, NoSigner = 2;
    const uint Whole = 0xFADE0CC0, Directory = 0xFADE0C02, Demands = 0xFADE0C01, Signer = 0xFADE0B01;
    const string Name = "game.fablemarch";

    /// <summary>
    /// Rules that say which files have to be unchanged. A Mac knows them, but wants to read them here, too.
    /// </summary>
    const string Rules = """
        <key>rules2</key>
        <dict>
          <key>.*\.dSYM($|/)</key><dict><key>weight</key><real>11</real></dict>
          <key>^(.*/)?\.DS_Store$</key><dict><key>omit</key><true/><key>weight</key><real>2000</real></dict>
          <key>^(Frameworks|SharedFrameworks|PlugIns|Plug-ins|XPCServices|Helpers|MacOS|Library/(Automator|Spotlight|LoginItems))/</key>
          <dict><key>nested</key><true/><key>weight</key><real>10</real></dict>
          <key>^.*</key><true/>
          <key>^Info\.plist$</key><dict><key>omit</key><true/><key>weight</key><real>20</real></dict>
          <key>^PkgInfo$</key><dict><key>omit</key><true/><key>weight</key><real>20</real></dict>
          <key>^Resources/</key><dict><key>weight</key><real>20</real></dict>
          <key>^Resources/.*\.lproj/</key><dict><key>optional</key><true/><key>weight</key><real>1000</real></dict>
          <key>^Resources/.*\.lproj/locversion.plist$</key><dict><key>omit</key><true/><key>weight</key><real>1100</real></dict>
          <key>^Resources/Base\.lproj/</key><dict><key>weight</key><real>1010</real></dict>
          <key>^[^/]+$</key><dict><key>nested</key><true/><key>weight</key><real>10</real></dict>
          <key>^embedded\.provisionprofile$</key><dict><key>weight</key><real>20</real></dict>
          <key>^version\.plist$</key><dict><key>weight</key><real>20</real></dict>
        </dict>
        """;

    /// <summary>The list of all files around the program, with their hashes.</summary>
    public static byte[] Of(IEnumerable<(string Path, byte[] Content)> files)
    {
        var list = new XElement("dict");
        foreach (var (path, content) in files)
        {
            // Skips what lies outside the application, the program itself, Info.plist and this
            // list, which can't contain its own hash.
            if (Layout.Sealed(path) is not { } name) continue;
            list.Add(new XElement("key", name),
                new XElement("dict", new XElement("key", "hash2"),
                    new XElement("data", Convert.ToBase64String(SHA256.HashData(content)))));
        }
        return Encoding.UTF8.GetBytes($"""
            <?xml version="1.0" encoding="UTF-8"?>
            <!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
            <plist version="1.0">
            <dict>
            <key>files2</key>
            {list}
            {Rules}
            </dict>
            </plist>

            """);
    }

    /// <summary>Replaces the signature that the SDK has made.</summary>
    public static byte[] Sign(byte[] program, byte[] about, byte[] seal)
    {
        // The program must have a signature command already, because its entry is only rewritten
        // and no command is added.
        int command = Find(program, Signature), linked = Find(program, Segment, "__LINKEDIT"),
            text = Find(program, Segment, "__TEXT");
        // The code ends where the old signature begins. The last page may be partly filled: 10000
        // bytes make 3 pages.
        int end = BitConverter.ToInt32(program, command + 8), pages = (end + Page - 1) / Page;
        // The name with its closing zero and three special hashes stand before the hashes of the
        // pages. The name has 15 letters, so hashes is 88 + 16 + 96 = 200, and with 3 pages
        // directory is 296.
        int hashes = Header + Name.Length + 1 + 3 * Hash, directory = hashes + pages * Hash;
        // Adds 12 bytes for the demands and 8 for the empty signer. With 3 pages that is 36 + 296
        // + 20 = 352, already a multiple of 16.
        int size = Up(Blobs + directory + 12 + 8, 16);
        // The last segment has to reach from its own start to the new end of the file, signature
        // included.
        long linkedSize = end + size - BitConverter.ToInt64(program, linked + 40);
        byte[] signed = new byte[end + size];
        program.AsSpan(0, end).CopyTo(signed);
        // These three sizes lie in the header, which is part of the hashed pages, so they must be
        // written before the pages are hashed.
        BitConverter.TryWriteBytes(signed.AsSpan(command + 12), size);
        BitConverter.TryWriteBytes(signed.AsSpan(linked + 48), linkedSize);
        BitConverter.TryWriteBytes(signed.AsSpan(linked + 32), (long)Up((int)linkedSize, MemoryPage));

        byte[] demands = [.. Words(Demands, 12, 0)];
        using var blob = new MemoryStream(signed, end, size);
        // The length leaves out the padding. Then follow kind and offset of each blob: with 3
        // pages, the directory at 36, the demands at 332 and the signer at 344.
        blob.Write(
            Words(Whole, Blobs + directory + 20, 3, 0, Blobs, 2, Blobs + directory, 0x10000, Blobs + directory + 12));
        // The offset in hashes points to the hash of the first page, not to the special ones
        // before it.
        blob.Write(Words(Directory, directory, 0x20400, NoSigner, hashes, Header, 3, pages, end));
        blob.Write([Hash, 2, 0, 12]); // Size and kind of the hashes, and 2 to the power of 12 for a page.
        // The last number means a program, not a library.
        blob.Write(Words(0, 0, 0, 0, 0, 0, 0, 0, 0, BitConverter.ToInt32(program, text + 48), 0, 1));
        blob.Write(Encoding.ASCII.GetBytes(Name + '\0'));
        // Special hashes count backwards from the first page: Info.plist is 1 before it, the
        // demands 2 and the list 3. This order must stay.
        foreach (byte[] one in (byte[][])[seal, demands, about]) blob.Write(SHA256.HashData(one));
        // Hashes the new bytes, not the old program, whose header has other sizes. Of 10000 bytes
        // the last page covers 1808.
        for (int at = 0; at < end; at += Page) blob.Write(SHA256.HashData(signed.AsSpan(at, Math.Min(Page, end - at))));
        blob.Write(demands);
        blob.Write(Words(Signer, 8));
        return signed;
    }

    /// <summary>Checks a signature as a Mac does.</summary>
    /// <param name="wanted">Whether the program should have one.</param>
    public static IEnumerable<string> Flaws(byte[] program, IEnumerable<(string Path, byte[] Content)> files,
        bool wanted)
    {
        int command = Find(program, Signature);
        // The comparison with 0 binds first, so this is true if a wanted signature is missing or
        // an unwanted one is there.
        if (wanted == command < 0)
        {
            yield return wanted ? "the program has no signature, without which these Macs start nothing"
                : "the program has a signature, which does not cover what lies around it";
            yield break;
        }
        if (!wanted) yield break;
        var found = files.ToDictionary(file => file.Path, file => file.Content);
        // Expects the directory as the first blob in the index, where Sign puts it; its offset is
        // the fifth word, at 16.
        int blob = BitConverter.ToInt32(program, command + 8), directory = blob + Word(program, blob + 16);
        int hashes = directory + Word(program, directory + 16), special = Word(program, directory + 24),
            pages = Word(program, directory + 28);
        int end = Word(program, directory + 32);
        // The signed part must end exactly where the signature begins, and have a hash for each
        // page up to there.
        if (end != blob || pages != (end + Page - 1) / Page)
            yield return "the signature covers only a part of the program";
        for (int i = 0; i < pages; i++)
            if (!IsHash(hashes + i * Hash, program.AsSpan(i * Page, Math.Min(Page, end - i * Page))))
                yield return $"page {i} of the program is not what was signed";
        // Compares the list, 3 hashes before the first page, and Info.plist, 1 before it. If
        // either differs, checking ends here, since the list says something only while the program
        // vouches for it.
        if (special < 3 || !found.TryGetValue(Layout.Seal, out byte[]? seal) || !IsHash(hashes - 3 * Hash, seal)
            || !IsHash(hashes - Hash, found[Layout.About]))
        {
            yield return "the signature does not cover what lies around the program";
            yield break;
        }
        // The first dict is the root, and the first one in it holds the files, with the path as
        // key and the hash in "data".
        var sealedFiles = XDocument.Parse(Encoding.UTF8.GetString(seal)).Descendants("dict").First().Elements("dict")
            .First().Elements("key")
            .ToDictionary(key => key.Value, key => ((XElement)key.NextNode!).Element("data")!.Value);
        // Each file takes its name out of the list, so names that are left over belong to files
        // that are missing.
        foreach (var (path, content) in found)
            if (Layout.Sealed(path) is { } name
                && (!sealedFiles.Remove(name, out string? hash)
                    || hash != Convert.ToBase64String(SHA256.HashData(content))))
            {
                yield return $"{path} is not what was sealed";
            }
        foreach (string name in sealedFiles.Keys) yield return $"{name} was sealed and is missing";

        bool IsHash(int at, ReadOnlySpan<byte> content) =>
            SHA256.HashData(content).AsSpan().SequenceEqual(program.AsSpan(at, Hash));
    }

    /// <summary>Finds a command in the header of a program.</summary>
    /// <returns>Index at which it begins; -1 if there is none.</returns>
    static int Find(byte[] program, int kind, string segment = "")
    {
        int count = BitConverter.ToInt32(program, 16);
        // Commands begin after a header of 32 bytes, and each has its own length at its fifth
        // byte. A segment's name fills 16 bytes, with zeros at its end, which are trimmed before
        // comparing.
        for (int i = 0, at = 32; i < count; i++, at += BitConverter.ToInt32(program, at + 4))
            if (BitConverter.ToInt32(program, at) == kind
                && (segment == ""
                    || program.AsSpan(at + 8, 16).TrimEnd((byte)0).SequenceEqual(Encoding.ASCII.GetBytes(segment))))
            {
                return at;
            }
        return -1;
    }

    /// <summary>
    /// Rounds up to a multiple: 330 to 16 gives 336, while 352 stays 352.
    /// </summary>
    static int Up(int size, int to) => (size + to - 1) / to * to;

    static int Word(byte[] program, int at) => BinaryPrimitives.ReadInt32BigEndian(program.AsSpan(at));

    /// <summary>
    /// Takes long, so that marks such as 0xFADE0CC0, too big for an int, can stand beside ordinary
    /// sizes. Each is written as 4 bytes.
    /// </summary>
    static byte[] Words(params ReadOnlySpan<long> words)
    {
        byte[] written = new byte[words.Length * 4];
        for (int i = 0; i < words.Length; i++)
            BinaryPrimitives.WriteUInt32BigEndian(written.AsSpan(i * 4), (uint)words[i]);
        return written;
    }
}
