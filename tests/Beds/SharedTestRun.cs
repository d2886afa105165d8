using NUnit.Framework.Interfaces;

[assembly: Fablemarch.Tests.SharedTestRun]

namespace Fablemarch.Tests;

/// <summary>
/// Lets several processes share the tests of a project: tests in one process run one after the other. Each process
/// takes the next test that no other has taken, so that all of them end at nearly the same time. They mark the taken
/// tests by files in the folder that TAKEN_TESTS names. A test that never ends stops its process, which names it.
/// </summary>
[AttributeUsage(AttributeTargets.Assembly)]
sealed class SharedTestRunAttribute : Attribute, ITestAction
{
    /// <summary>
    /// Time after which a test counts as endless. The longest one takes under a minute, also on a busy machine.
    /// </summary>
    static readonly TimeSpan longest = TimeSpan.FromMinutes(4);

    static readonly string? taken = Environment.GetEnvironmentVariable("TAKEN_TESTS");

    Timer? limit;

    public ActionTargets Targets => ActionTargets.Test;

    public void BeforeTest(ITest test)
    {
        if (taken == null) return;
        try
        {
            new FileStream(Path.Combine(taken, test.Id), FileMode.CreateNew).Dispose();
        }
        catch (IOException)
        {
            Assert.Ignore("taken");
        }
        limit = new(_ => Environment.FailFast($"{test.FullName} hasn't ended after {longest.TotalMinutes} minutes."),
            null, longest, Timeout.InfiniteTimeSpan);
    }

    public void AfterTest(ITest test) => limit?.Dispose();
}
