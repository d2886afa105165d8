namespace Fablemarch.Packing;

/// <summary>Where things lie in an archive for that system. A Mac's application hides by itself what the others have in a folder.</summary>
sealed class Layout(string system)
{
    public const string Name = "Fablemarch";

    const string Home = Name + "/", Application = $"{Home}{Name}.app/Contents/", Game = "game";

    public const string Note = Home + "Read me.txt", Licences = Home + "Licences.txt", About = Application + "Info.plist", Seal = Application + "_CodeSignature/CodeResources";

    public bool IsWindows { get; } = system.StartsWith("win");

    public bool IsMac { get; } = system.StartsWith("osx");

    /// <summary>The system without its processor.</summary>
    public string Family { get; } = system.Split('-')[0];

    public string ProgramFile => IsWindows ? Name + ".exe" : Name;

    public string Program => (IsMac ? Application + "MacOS/" : Home) + ProgramFile;

    /// <summary>A Mac takes whatever lies beside the program for another one, and wants to see it signed.</summary>
    public string Code => IsMac ? $"{Resources}{Game}/" : $"{Home}{Game}/";

    public string Resources => IsMac ? Application + "Resources/" : Code;

    /// <summary>Apple's own processors start only what is signed. Elsewhere a program that nobody has signed is better without.</summary>
    public bool IsSealed { get; } = system == "osx-arm64";

    /// <summary>What a seal calls a file that lies in the application.</summary>
    public static string? Sealed(string path) =>
        path.StartsWith(Application) && path is not (About or Seal) && !path.StartsWith(Application + "MacOS/") ? path[Application.Length..] : null;

    /// <summary>Where the game keeps what its player has reached: it outlives each version.</summary>
    public string Journey => IsWindows ? @"%APPDATA%\fablemarch" : IsMac ? "~/Library/Application Support/fablemarch" : "~/.config/fablemarch";

    public string Content => Resources + "content/";

    /// <summary>From the program to what it starts.</summary>
    public string Way => IsMac ? $"../Resources/{Game}/" : IsWindows ? Game + '\\' : Game + '/';
}
