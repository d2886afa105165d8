namespace Fablemarch.Tests;

/// <summary>Changes the time zone of the machine until the test ends.</summary>
public sealed class TimeZoneOverride : IDisposable
{
    readonly string? original = Environment.GetEnvironmentVariable("TZ");

    public TimeZoneOverride(string zone) => SetTimeZone(zone);

    public void Dispose() => SetTimeZone(original);

    static void SetTimeZone(string? zone)
    {
        Environment.SetEnvironmentVariable("TZ", zone);
        TimeZoneInfo.ClearCachedData();
    }
}
