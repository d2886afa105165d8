namespace Fablemarch.Tests;

/// <summary>Changes the time zone of the machine until the test ends.</summary>
public sealed class TimeZoneOverride : IDisposable
{
    readonly string? home = Environment.GetEnvironmentVariable("TZ");

    public TimeZoneOverride(string zone) => SetTimeZone(zone);

    public void Dispose() => SetTimeZone(home);

    static void SetTimeZone(string? to)
    {
        Environment.SetEnvironmentVariable("TZ", to);
        TimeZoneInfo.ClearCachedData();
    }
}
