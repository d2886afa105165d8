using System.Formats.Tar;
using System.IO.Compression;
using System.Reflection;
using System.Text;

namespace Fablemarch.Packing;

/// <summary>What a player unpacks: the program, a short note, and out of his sight all that they need.</summary>
sealed class Package
{
    public const string Name = "Fablemarch", Note = "Read me.txt";

    /// <summary>It could be started by itself, but not by players.</summary>
    const string Server = Name + ".Server";

    const UnixFileMode Plain = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.GroupRead | UnixFileMode.OtherRead;
    const UnixFileMode Program = Plain | UnixFileMode.UserExecute | UnixFileMode.GroupExecute | UnixFileMode.OtherExecute;

    readonly List<(string Path, byte[] Content, bool IsProgram)> files = [];
    readonly string system, version;

    public Package(string system, string built, string icon, string content)
    {
        this.system = system;
        version = AssemblyName.GetAssemblyName(Path.Combine(built, Name + ".dll")).Version!.ToString(2);
        string program = system.StartsWith("win") ? Name + ".exe" : Name, inner = system.StartsWith("osx") ? $"{Name}.app/Contents/" : "game/";
        string code = inner.EndsWith("Contents/") ? inner + "MacOS/" : inner, resources = inner.EndsWith("Contents/") ? inner + "Resources/" : inner;
        Add(Note, File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "notes", system.Split('-')[0] + ".txt")));
        foreach (string file in FilesOf(built).Where(file => !file.StartsWith(Server) || file.EndsWith(".dll")))
        {
            byte[] read = File.ReadAllBytes(Path.Combine(built, file));
            if (file != program) Add(code + file, read);
            else if (code == inner) Add(program, StartFrom(read, inner), isProgram: true);
            else Add(code + program, read, isProgram: true);
        }
        foreach (string file in FilesOf(content).Where(IsPlayed)) Add($"{resources}content/{file}", File.ReadAllBytes(Path.Combine(content, file)));
        if (code == inner) return;
        Add(resources + "icon.icns", File.ReadAllBytes(icon));
        Add(inner + "Info.plist", Encoding.UTF8.GetBytes(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Info.plist")).Replace("VERSION", version)));
    }

    /// <returns>The archive, of the kind that its system opens by itself.</returns>
    public string Write(string folder)
    {
        string archive = Path.Combine(folder, $"{Name}-{version}-{system}{(system.StartsWith("win") ? ".zip" : ".tar.gz")}");
        using var file = File.Create(archive);
        if (system.StartsWith("win"))
        {
            using var zip = new ZipArchive(file, ZipArchiveMode.Create);
            foreach (var (path, content, _) in files)
            {
                using var entry = zip.CreateEntry($"{Name}/{path}", CompressionLevel.SmallestSize).Open();
                entry.Write(content);
            }
            return archive;
        }
        using var small = new GZipStream(file, CompressionLevel.SmallestSize);
        using var tar = new TarWriter(small);
        foreach (var (path, content, isProgram) in files)
            tar.WriteEntry(new PaxTarEntry(TarEntryType.RegularFile, $"{Name}/{path}") { Mode = isProgram ? Program : Plain, DataStream = new MemoryStream(content) });
        return archive;
    }

    void Add(string path, byte[] content, bool isProgram = false) => files.Add((path, content, isProgram));

    static IEnumerable<string> FilesOf(string folder) =>
        Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Select(file => Path.GetRelativePath(folder, file).Replace('\\', '/')).Order(StringComparer.Ordinal);

    /// <summary>What only those read who build the game stays with them.</summary>
    static bool IsPlayed(string file) => !file.StartsWith("made/") && Path.GetExtension(file) is not (".md" or ".py" or ".html");

    /// <summary>The program knows by name what it starts, and has room there for a way to it.</summary>
    byte[] StartFrom(byte[] program, string folder)
    {
        byte[] known = Encoding.UTF8.GetBytes(Name + ".dll\0"), way = Encoding.UTF8.GetBytes($"{(system.StartsWith("win") ? folder.Replace('/', '\\') : folder)}{Name}.dll\0");
        int place = program.AsSpan().IndexOf(known);
        if (place < 0 || program.AsSpan(place + known.Length, way.Length).ContainsAnyExcept((byte)0)) throw new InvalidDataException($"{Name} does not say what it starts, as it did with an earlier SDK.");
        way.CopyTo(program, place);
        return program;
    }
}
