using System.Runtime.CompilerServices;

namespace Fablemarch.Game.Tests;

/// <summary>A game that saves again and again until its process is killed. It lives in this program, before any test begins.</summary>
static class ShortLife
{
    /// <summary>The variable that calls for it, with the device's folder.</summary>
    public const string Folder = "FABLEMARCH_SHORT_LIFE";

    /// <summary>Begins each line that tells how often everything was saved.</summary>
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
