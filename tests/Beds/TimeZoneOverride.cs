using NUnit.Framework.Interfaces;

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

/// <summary>
/// Runs the tests of a class in a time zone. Tests that compare displayed times with recorded ones need this.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class InTimeZoneAttribute(string zone) : Attribute, ITestAction
{
    TimeZoneOverride? current;

    public ActionTargets Targets => ActionTargets.Suite;

    public void BeforeTest(ITest test) => current = new(zone);

    public void AfterTest(ITest test) => current!.Dispose();
}
