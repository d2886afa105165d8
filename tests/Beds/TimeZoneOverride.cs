namespace Fablemarch.Tests;

/// <summary>Changes the time zone of the machine until the test ends.</summary>
public sealed class TimeZoneOverride : IDisposable
{
    readonly string? home = Environment.GetEnvironmentVariable("TZ");

    public TimeZoneOverride(string zone) => Move(zone);

    public void Dispose() => Move(home);

    static void Move(string? to)
    {
        Environment.SetEnvironmentVariable("TZ", to);
        TimeZoneInfo.ClearCachedData();
    }
}
