using System.Reflection;

namespace Fablemarch.Game;

/// <summary>
/// Version of this game, by which friends can compare theirs. It counts the commits, for example "1.4.748", in a
/// package as well as with <c>./play</c>.
/// </summary>
public static class GameVersion
{
    /// <summary>
    /// Environment variable with which <c>./play</c> passes the version. Otherwise each commit would need a new build.
    /// </summary>
    const string Variable = "FABLEMARCH_VERSION";

    /// <summary>The version for reports. In a package it ends with the ID of the commit: "1.4.748+e68f963db".</summary>
    public static string Full =>
        Environment.GetEnvironmentVariable(Variable) is { Length: > 0 } version
            ? version
            : typeof(GameVersion).Assembly.GetCustomAttribute<AssemblyInformationalVersionAttribute>()!
                .InformationalVersion;

    /// <summary>The version with three numbers.</summary>
    public static string Short => Full.Split('+')[0];
}
