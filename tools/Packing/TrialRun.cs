using System.Diagnostics;
using System.Text;
using System.Text.Json;

namespace Fablemarch.Packing;

/// <summary>
/// Checks the packed content: nothing may be missing, and a new player can play a moment with it. The packed program
/// may be for another system, so the one for developers does it.
/// </summary>
static class TrialRun
{
    /// <summary>The first start until the lobby, with a server that registers a name; and a battle.</summary>
    static readonly string[] runs =
    [
        "--scene gamestart --at 40 --set tap=eng/Paper,Ok,ToggleUse/Toggle,ToggleInfo/Toggle,Sheet/Agree,inputCreateId=Mio,CreateIdBtn,RewardNormalButton",
        "--scene battle --at 4",
    ];

    /// <summary>What goes wrong, as the program tells it.</summary>
    /// <param name="program">Folder of the built program for developers.</param>
    /// <param name="content">The files, with their paths below the folder "content".</param>
    public static IEnumerable<string> Flaws(string program, IEnumerable<(string Path, byte[] Content)> content)
    {
        var packed = content.ToDictionary();
        foreach (string path in ListedFiles(packed))
            if (!packed.ContainsKey(path)) yield return $"{path} is missing";
        string home = Directory.CreateTempSubdirectory("fablemarch-").FullName;
        try
        {
            foreach (string file in Package.ProgramFilesOf(program)
                .Where(file => Path.GetExtension(file) is not (".pdb" or ".xml")))
                File.Copy(Path.Combine(program, file), PlaceFor(file));
            foreach (var (path, text) in packed) File.WriteAllBytes(PlaceFor(Path.Combine("content", path)), text);
            foreach (string options in runs)
                if (Run(home, options) is { } fault)
                    yield return $"this fails: {options}\n{fault}";
        }
        finally
        {
            Directory.Delete(home, recursive: true);
        }

        string PlaceFor(string path)
        {
            string place = Path.Combine(home, path);
            Directory.CreateDirectory(Path.GetDirectoryName(place)!);
            return place;
        }
    }

    /// <summary>
    /// The files that the packed lists name. Without some of them, such as a picture or the music, the game goes on
    /// and reports nothing.
    /// </summary>
    static IEnumerable<string> ListedFiles(Dictionary<string, byte[]> packed)
    {
        const string Comment = "#";
        foreach (string file in Lines("built/built.txt")) yield return $"built/{file}";
        foreach (string picture in Lines("pictures/pictures.txt").Where(line => !line.StartsWith(Comment)))
            yield return $"pictures/{picture.Split(' ')[0]}.png";
        using var sounds = JsonDocument.Parse(packed["sounds/sounds.json"]);
        foreach (var music in sounds.RootElement.GetProperty("music").EnumerateObject())
            yield return $"sounds/music/{music.Value.GetString()}.ogg";

        string[] Lines(string list) =>
            Encoding.UTF8.GetString(packed[list]).Split('\n', StringSplitOptions.RemoveEmptyEntries);
    }

    /// <returns>What the program has printed; null if nothing has gone wrong.</returns>
    static string? Run(string home, string options)
    {
        var start = new ProcessStartInfo("dotnet",
            [Path.Combine(home, "Fablemarch.dll"), .. options.Split(' '), "--picture", Path.Combine(home, "seen.png")])
        {
            RedirectStandardOutput = true, RedirectStandardError = true
        };
        using var process = Process.Start(start)!;
        var told = process.StandardOutput.ReadToEndAsync();
        string faults = process.StandardError.ReadToEnd();
        process.WaitForExit();
        return process.ExitCode == 0 ? null : faults + told.Result;
    }
}
