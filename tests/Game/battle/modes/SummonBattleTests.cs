namespace Fablemarch.Game.Tests;

public sealed class SummonBattleTests : GameBed
{
    /// <summary>Of five who chase it, some are always near: whoever rolls about or strikes the air for half of his time frightens nobody.</summary>
    [Test]
    public void It_strikes_every_few_seconds_and_where_somebody_stands([Values(9400, 9410, 9420, 9430, 9440)] int unit)
    {
        var (settings, fight) = (new Settings(), new SummonExhibit());
        foreach (string option in (string[])[$"unit={unit}", "rank=2", "hero=32", "tech=16", "gear=3", "seed=6", "skills=yes"]) settings.Add(option);
        fight.Open(Loop, settings);
        Assert.That(fight.Run(Loop), "it should have come to an end");

        var (blows, seconds) = (fight.Result!.Skills.Where(skill => skill.Unit == unit).ToList(), fight.Result.Seconds);
        Assert.That(seconds / blows.Sum(blow => blow.Used), Is.LessThan(8), "seconds from blow to blow");
        Assert.That(blows.Where(blow => blow.Used > 4 && blow.Reached < blow.Used / 2), Is.Empty);
    }
}
