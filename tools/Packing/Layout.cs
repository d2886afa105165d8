namespace Fablemarch.Packing;

/// <summary>Where things lie in an archive for that system. A Mac's application hides by itself what the others have in a folder.</summary>
sealed class Layout(string system)
{
    public const string Name = "Fablemarch";

    const string Home = Name + "/", Application = $"{Home}{Name}.app/Contents/", Game = "game";

    public const string Note = Home + "Read me.txt", About = Application + "Info.plist";

    public bool IsWindows { get; } = system.StartsWith("win");

    public bool IsMac { get; } = system.StartsWith("osx");

    /// <summary>The system without its processor.</summary>
    public string Family { get; } = system.Split('-')[0];

    public string ProgramFile => IsWindows ? Name + ".exe" : Name;

    public string Program => (IsMac ? Code : Home) + ProgramFile;

    public string Code => IsMac ? Application + "MacOS/" : $"{Home}{Game}/";

    public string Resources => IsMac ? Application + "Resources/" : Code;

    public string Content => Resources + "content/";

    /// <summary>From the program to what it starts.</summary>
    public string Way => IsMac ? "" : IsWindows ? Game + '\\' : Game + '/';
}
