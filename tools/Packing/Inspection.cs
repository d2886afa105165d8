/*
 * Reads a finished archive back into memory and yields one sentence for each flaw; none means that
 * it passed. Of is an iterator, so it opens the archive only when the caller enumerates it. Checks
 * for all systems come first, then the trial run, then those for one system: Windows ends after
 * the program's header and icon, others after the right to start it, and only a Mac goes on to the
 * signature and Info.plist.
 */
using System.Formats.Tar;
using System.IO.Compression;
using System.Reflection.PortableExecutable;
using System.Text;
using System.Xml.Linq;

namespace Fablemarch.Packing;

/// <summary>Opens a package as a player's system will, and reports what is missing or wrong.</summary>
static class Inspection
{
    const ushort Icons = 14; // The kind of resource that contains a program's icon.

    /// <summary>One file of each kind: written by hand, built, read by the server.</summary>
    static readonly string[] played = ["installation.txt", "built/built.txt", "world/economy.json"];

    /// <param name="program">Folder of the program for developers, which plays the packed content. Null if it isn't to
    /// be played.</param>
    public static IEnumerable<string> Of(string archive, string system, string? program)
    {
        // Throws if two entries have exactly the same path. Paths that differ only in case get
        // through and are reported below.
        var files = Read(archive).ToDictionary(file => file.Path, file => (file.Content, file.IsProgram));
        var layout = new Layout(system);
        string[] natives = layout.IsWindows
            ? ["SDL3.dll", "e_sqlite3.dll"]
            : layout.IsMac ? ["libSDL3.dylib", "libe_sqlite3.dylib"] : ["libSDL3.so", "libe_sqlite3.so"];
        string[] needed = [layout.Program, Layout.Note, Layout.Licences, $"{layout.Code}{Layout.Name}.dll",
            .. natives.Select(name => layout.Code + name),
            .. played.Select(name => layout.Content + name)];
        foreach (string missing in needed.Where(path => !files.ContainsKey(path))) yield return $"{missing} is missing";
        // On Windows the extension gives a second program away. Elsewhere programs have none, so
        // createdump, which comes with the .NET runtime, is found by its name.
        foreach (string other in files.Keys.Where(path =>
            path != layout.Program && (Path.GetExtension(path) == ".exe" || Path.GetFileName(path) == "createdump")))
            yield return $"{other} is another program";
        foreach (string other in files.Keys.Where(path =>
            path.Contains("mscordaccore") || path.Contains("AspNetCore.Mvc")))
            yield return $"{other} is for makers";
        if (files.TryGetValue(Layout.Note, out var note)
            && !Encoding.UTF8.GetString(note.Content).Contains(layout.Journey))
        {
            yield return "nobody is told where his journey lies";
        }
        foreach (var same in files.Keys.GroupBy(path => path.ToLowerInvariant()).Where(same => same.Count() > 1))
            yield return $"{string.Join(" and ", same)} would be one file on Windows and most Macs";
        if (program != null)
        {
            // Cuts off the layout's prefix: on Linux "Fablemarch/game/content/world/economy.json"
            // becomes "world/economy.json".
            var content = files.Where(file => file.Key.StartsWith(layout.Content))
                .Select(file => (file.Key[layout.Content.Length..], file.Value.Content));
            foreach (string flaw in TrialRun.Flaws(program, content)) yield return $"with the packed content, {flaw}";
        }
        // The missing program is already reported above, and the checks from here on begin with
        // its bytes.
        if (!files.TryGetValue(layout.Program, out var found)) yield break;

        if (layout.IsWindows)
        {
            using var reader = new PEReader(new MemoryStream(found.Content));
            if (reader.PEHeaders.PEHeader!.Subsystem != Subsystem.WindowsGui)
                yield return "a console would open beside the game";
            if (!Resources(reader).Contains(Icons)) yield return "the program has no icon";
            yield break;
        }
        if (!found.IsProgram) yield return $"{layout.Program} may not be started";
        if (!layout.IsMac) yield break;
        foreach (string flaw in Seal.Flaws(found.Content, files.Select(file => (file.Key, file.Value.Content)),
            layout.IsSealed))
            yield return flaw;
        foreach (string other in files.Keys.Where(path => path != layout.Program && path.Contains("/MacOS/")))
            yield return $"{other} would have to be a program";
        // Parsing drops the white space between elements, so the node after a key is its value. An
        // empty list stands in for a missing Info.plist, so that both checks below can still
        // report.
        var about =
            XDocument.Parse(
                files.TryGetValue(Layout.About, out var list) ? Encoding.UTF8.GetString(list.Content) : "<plist/>")
                .Descendants("key")
                .ToDictionary(key => key.Value, key => ((XElement)key.NextNode!).Value);
        if (about.GetValueOrDefault("CFBundleExecutable") != Layout.Name)
            yield return "Info.plist does not name the program";
        // The name is joined to the folder as it stands, so it needs its extension, as in
        // "icon.icns".
        if (!files.ContainsKey($"{layout.Resources}{about.GetValueOrDefault("CFBundleIconFile")}"))
            yield return "Info.plist does not name an icon that is there";
    }

    static IEnumerable<(string Path, byte[] Content, bool IsProgram)> Read(string archive)
    {
        using var file = File.OpenRead(archive);
        if (archive.EndsWith(".zip"))
        {
            using var zip = new ZipArchive(file);
            foreach (var entry in zip.Entries)
            {
                using var stream = entry.Open();
                // The right to start a program isn't read from a zip. Of leaves the Windows branch
                // before it would ask for it.
                yield return (entry.FullName, Whole(stream), false);
            }
            yield break;
        }
        using var tar = new TarReader(new GZipStream(file, CompressionMode.Decompress));
        // An entry without data has no stream and counts as zero bytes.
        while (tar.GetNextEntry() is { } entry)
            yield return (entry.Name, entry.DataStream is { } stream ? Whole(stream) : [],
                (entry.Mode & UnixFileMode.UserExecute) != 0);
    }

    static byte[] Whole(Stream stream)
    {
        using var whole = new MemoryStream();
        stream.CopyTo(whole);
        return whole.ToArray();
    }

    /// <summary>
    /// Yields the kinds of resources in the program, which are the numbers in the top level of its
    /// resource table. Without a table it yields nothing, and the icon is reported as missing.
    /// </summary>
    static IEnumerable<int> Resources(PEReader program)
    {
        if (program.PEHeaders.PEHeader!.ResourceTableDirectory is not { Size: > 0 } table) yield break;
        var list = program.GetSectionData(table.RelativeVirtualAddress).GetContent();
        int named = BitConverter.ToUInt16(list.AsSpan(12, 2)), numbered = BitConverter.ToUInt16(list.AsSpan(14, 2));
        // The table's head has 16 bytes, each entry 8, and entries with names come before those
        // with numbers. With 1 named and 2 numbered entries, the numbers are read at 24 and 32.
        for (int i = named; i < named + numbered; i++) yield return BitConverter.ToInt32(list.AsSpan(16 + i * 8, 4));
    }
}
