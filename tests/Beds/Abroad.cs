namespace Fablemarch.Tests;

/// <summary>The machine stands in another zone for as long as a test wants it to.</summary>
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
