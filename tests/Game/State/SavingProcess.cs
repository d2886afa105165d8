using System.Runtime.CompilerServices;

namespace Fablemarch.Game.Tests;

/// <summary>
/// Saves data again and again until its process is killed. It runs instead of the tests if an environment variable is
/// set.
/// </summary>
static class SavingProcess
{
    /// <summary>Name of the environment variable. Its value is the folder for player data.</summary>
    public const string Folder = "FABLEMARCH_SHORT_LIFE";

    /// <summary>Start of the output lines. The number of completed saves follows.</summary>
    public const string Told = "saved ";

    [ModuleInitializer]
    internal static void Begin()
    {
        if (Environment.GetEnvironmentVariable(Folder) is not { } folder) return;
        Boot.Start(new Settings(), folder: folder).Clock.Utc = GameBed.Today;
        DeviceFileTests.SignIn();
        using var told = new StreamWriter(Console.OpenStandardOutput()) { AutoFlush = true };
        for (int n = 1; ; n++)
        {
            DeviceFileTests.Keep(n);
            told.WriteLine($"{Told}{n}");
        }
    }
}
