namespace Fablemarch.Tests;

/// <summary>Changes the time zone of the machine until the test ends.</summary>
public sealed class Abroad : IDisposable
{
    readonly string? home = Environment.GetEnvironmentVariable("TZ");

    public Abroad(string zone) => Move(zone);

    public void Dispose() => Move(home);

    static void Move(string? to)
    {
        Environment.SetEnvironmentVariable("TZ", to);
        TimeZoneInfo.ClearCachedData();
    }
}
