using System.Diagnostics;
using System.Formats.Tar;
using System.IO.Compression;
using System.Text;

namespace Fablemarch.Packing;

/// <summary>The package for players: the program, a short note, and all other files out of sight.</summary>
sealed class Package
{
    const string Library = Layout.Name + ".dll";

    /// <summary>
    /// Beginning of the server's own start files. It could run by itself, but players don't need that.
    /// </summary>
    const string Server = Layout.Name + ".Server";

    const UnixFileMode Plain = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.GroupRead
        | UnixFileMode.OtherRead;
    const UnixFileMode Program = Plain | UnixFileMode.UserExecute | UnixFileMode.GroupExecute
        | UnixFileMode.OtherExecute;

    readonly List<(string Path, byte[] Content)> files = [];
    readonly Layout layout;
    readonly string name;

    public Package(string system, string built, string icon, string content)
    {
        layout = new Layout(system);
        string state = FileVersionInfo.GetVersionInfo(Path.Combine(built, Library)).ProductVersion!,
            own = AppContext.BaseDirectory;
        name = $"{Layout.Name}-{state.Replace('+', '-')}-{system}";
        Add(Layout.Note, File.ReadAllBytes(Path.Combine(own, "notes", layout.Family + ".txt")));
        Add(Layout.Licences, Encoding.UTF8.GetBytes(Licences.Of(Path.Combine(built, Layout.Name + ".deps.json"))));
        foreach (string file in ProgramFilesOf(built))
        {
            byte[] read = File.ReadAllBytes(Path.Combine(built, file));
            if (file == layout.ProgramFile) Add(layout.Program, Lead(read, layout.Way));
            else Add(layout.Code + file, read);
        }
        foreach (var (file, read) in PlayedFilesOf(content)) Add(layout.Content + file, read);
        if (!layout.IsMac) return;
        Add(layout.Resources + "icon.icns", File.ReadAllBytes(icon));
        byte[] about = Encoding.UTF8.GetBytes(
            File.ReadAllText(Path.Combine(own, "Info.plist")).Replace("VERSION", state.Split('+')[0]));
        Add(Layout.About, about);
        if (!layout.IsSealed) return;
        byte[] seal = Seal.Of(files);
        Add(Layout.Seal, seal);
        int program = files.FindIndex(file => file.Path == layout.Program);
        files[program] = (layout.Program, Seal.Sign(files[program].Content, about, seal));
    }

    /// <summary>Relative paths of the built files that players need.</summary>
    public static IEnumerable<string> ProgramFilesOf(string built) =>
        FilesOf(built).Where(file => !file.StartsWith(Server) || file.EndsWith(".dll"));

    /// <summary>All files of the folder "content" that the game or its server reads.</summary>
    public static IEnumerable<(string Path, byte[] Content)> PlayedFilesOf(string content) =>
        FilesOf(content).Where(IsPlayed).Select(file => (file, File.ReadAllBytes(Path.Combine(content, file))));

    /// <summary>Writes the package.</summary>
    /// <returns>The archive, in a format that the system opens by itself.</returns>
    public string Write(string folder)
    {
        string archive = Path.Combine(folder, name + (layout.IsWindows ? ".zip" : ".tar.gz"));
        using var file = File.Create(archive);
        if (layout.IsWindows)
        {
            using var zip = new ZipArchive(file, ZipArchiveMode.Create);
            foreach (var (path, content) in files)
            {
                using var entry = zip.CreateEntry(path, CompressionLevel.SmallestSize).Open();
                entry.Write(content);
            }
            return archive;
        }
        using var small = new GZipStream(file, CompressionLevel.SmallestSize);
        using var tar = new TarWriter(small);
        foreach (var (path, content) in files)
            tar.WriteEntry(new PaxTarEntry(TarEntryType.RegularFile, path)
            {
                Mode = path == layout.Program ? Program : Plain, DataStream = new MemoryStream(content)
            });
        return archive;
    }

    void Add(string path, byte[] content) => files.Add((path, content));

    static IEnumerable<string> FilesOf(string folder) =>
        Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(folder, file).Replace('\\', '/'))
            .Order(StringComparer.Ordinal);

    /// <summary>
    /// Whether the game reads the file. Notes, scripts and what belongs to the developer tools stay out.
    /// </summary>
    static bool IsPlayed(string file) =>
        !file.StartsWith("made/") && !file.Contains("/tools/")
        && Path.GetExtension(file) is not (".md" or ".py" or ".html");

    /// <summary>
    /// Writes into the program where the library is that it starts. The program contains the library's name, with room
    /// for a path.
    /// </summary>
    static byte[] Lead(byte[] program, string way)
    {
        byte[] known = Encoding.UTF8.GetBytes(Library + '\0'), wanted = Encoding.UTF8.GetBytes(way + Library + '\0');
        int place = program.AsSpan().IndexOf(known);
        if (place < 0 || program.AsSpan(place + known.Length, wanted.Length).ContainsAnyExcept((byte)0))
            throw new InvalidDataException(
                $"{Layout.Name} does not say what it starts, as it did with an earlier SDK.");
        wanted.CopyTo(program, place);
        return program;
    }
}
