namespace Fablemarch.Balance.Tests;

public sealed class EveningTests
{
    [OneTimeSetUp]
    public void LoadTables()
    {
        Boot.Start(new Settings());
        ScriptManager.LoadAllScripts(isForGame: true);
    }

    /// <summary>
    /// Plays two evenings at each conquest rank, because luck decides much of one. Stronger monsters can make a mode
    /// unprofitable whose own numbers stay as they are.
    /// </summary>
    [Test]
    public async Task Each_mode_pays_at_least_two_thirds_of_what_is_planned()
    {
        var output = new StringWriter();
        Assert.That(await Evening.Play(Stages.Named(Stages.Evening), [1, 2], jobs: 2, output), output.ToString());
    }

    [Test]
    public void Each_day_of_the_first_month_brings_something_new()
    {
        var output = new StringWriter();
        Assert.That(Months.Play(days: 30, output), output.ToString());
    }
}
