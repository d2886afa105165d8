using NUnit.Framework.Interfaces;

[assembly: Fablemarch.Tests.SharedTestRun]

namespace Fablemarch.Tests;

/// <summary>
/// Lets several processes share the tests of a project: tests in one process run one after the other. Each process takes the next test that no other
/// has taken, so that all of them end at nearly the same time. They mark the taken tests by files in the folder that TAKEN_TESTS names.
/// </summary>
[AttributeUsage(AttributeTargets.Assembly)]
sealed class SharedTestRunAttribute : Attribute, ITestAction
{
    static readonly string? taken = Environment.GetEnvironmentVariable("TAKEN_TESTS");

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
    }

    public void AfterTest(ITest test) { }
}
