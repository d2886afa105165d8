namespace Fablemarch.Packing;

/// <summary>
/// Where files are in the package for a system. On a Mac the application itself hides what other systems have in a
/// folder.
/// </summary>
sealed class Layout(string system)
{
    public const string Name = "Fablemarch";

    const string Home = Name + "/", Application = $"{Home}{Name}.app/Contents/", Game = "game";

    public const string Note = Home + "Read me.txt", Licences = Home + "Licences.txt",
        About = Application + "Info.plist", Seal = Application + "_CodeSignature/CodeResources";

    public bool IsWindows { get; } = system.StartsWith("win");

    public bool IsMac { get; } = system.StartsWith("osx");

    /// <summary>The system without its processor.</summary>
    public string Family { get; } = system.Split('-')[0];

    public string ProgramFile => IsWindows ? Name + ".exe" : Name;

    public string Program => (IsMac ? Application + "MacOS/" : Home) + ProgramFile;

    /// <summary>
    /// On a Mac the code can't be beside the program, where every file counts as another program and has to be signed.
    /// </summary>
    public string Code => IsMac ? $"{Resources}{Game}/" : $"{Home}{Game}/";

    public string Resources => IsMac ? Application + "Resources/" : Code;

    /// <summary>
    /// Whether the program is signed. Apple's own processors only start signed programs. Elsewhere a program without a
    /// signer is better without a signature.
    /// </summary>
    public bool IsSealed { get; } = system == "osx-arm64";

    /// <summary>Name of a file in the application's signature; null for files that it doesn't list.</summary>
    public static string? Sealed(string path) =>
        path.StartsWith(Application) && path is not (About or Seal) && !path.StartsWith(Application + "MacOS/")
            ? path[Application.Length..]
            : null;

    /// <summary>Folder in which the game keeps the player's progress, whatever version he uses.</summary>
    public string Journey =>
        IsWindows
            ? @"%APPDATA%\fablemarch"
            : IsMac ? "~/Library/Application Support/fablemarch" : "~/.config/fablemarch";

    public string Content => Resources + "content/";

    /// <summary>Relative path from the program to the files that it starts.</summary>
    public string Way => IsMac ? $"../Resources/{Game}/" : IsWindows ? Game + '\\' : Game + '/';
}
