/*
 * Plays summon battles through SummonExhibit with options given as "name=value" text. The options
 * must be in the Settings before Open. One test runs the fight to its end and judges the
 * statistics in Result; the others advance the loop until the controller has started and then look
 * at the living units and the camera.
 */
namespace Fablemarch.Game.Tests;

public sealed class SummonBattleTests : GameBed
{
    /// <summary>
    /// A summon boss that misses half of its attacks, or rolls around for long, is no danger, although some of the five
    /// heroes are always near.
    /// </summary>
    [Test]
    public void Summon_boss_attacks_every_few_seconds_and_reaches_heroes(
        [Values(9400, 9410, 9420, 9430, 9440)] int unit)
    {
        var (settings, fight) = (new Settings(), new SummonExhibit());
        foreach (string option in (string[])[$"unit={unit}", "rank=2", "hero=32", "tech=16", "gear=3", "seed=6",
            "skills=yes"])
            settings.Add(option);
        fight.Open(Loop, settings);
        Assert.That(fight.Run(Loop), "the battle hasn't ended");

        var blows = fight.Result!.Skills.Where(skill => skill.Unit == unit).ToList();
        var seconds = fight.Result.Seconds;
        // A battle of 120 s needs at least 16 attacks to pass, since 120 / 15 is exactly 8.
        Assert.That(seconds / blows.Sum(blow => blow.Used), Is.LessThan(8), "average seconds between two attacks");
        // Up to four uses are too few to judge a skill. One that was used ten times must have
        // reached a hero at least five times.
        Assert.That(blows.Where(blow => blow.Used > 4 && blow.Reached < blow.Used / 2), Is.Empty);
    }

    [Test]
    public void Wounds_of_earlier_battles_remain_and_destroyed_parts_are_gone()
    {
        var (settings, fight) = (new Settings(), new SummonExhibit());
        settings.Add("health=5000,0,300,300,300,300");
        fight.Open(Loop, settings);
        while (BattleContext.Controller is not { isStart: true }) Seconds(0.1f);
        Seconds(FrameTime);
        var core = BattleContext.Units.GetSuperMonster()!;
        var parts = core.Get<SuperMonsterController>()!.subParts;
        // The list of parts leaves out the core, so its first entry belongs to the second number
        // of the option, 0, and parts[1] to the third, 300.
        Assert.That(parts.Select(part => part.Get<PartsAnimationHandler>()!.isDiePart),
            Is.EqualTo(new[] { true, false, false, false, false }));
        Assert.That(BattleContext.Units.IsExistSupplyBox(), Is.False, "the first supply box comes later");
        Assert.That((core.Get<StageUnitStatus>()!.GetCurrentHP(), parts[1].Get<StageUnitStatus>()!.GetCurrentHP()),
            Is.EqualTo((5000, 300)));
    }

    [Test]
    public void Last_blow_shows_the_colossal_larger_than_the_fight()
    {
        Loop.View.HasWindow = true;
        var (settings, fight) = (new Settings(), new SummonExhibit());
        settings.Add("health=2000,300,300,300,300,300");
        fight.Open(Loop, settings);
        while (BattleContext.Controller is not { isStart: true }) Seconds(0.1f);
        Seconds(FrameTime);
        var colossal = BattleContext.Units.GetSuperMonster()!;
        float usual = 0;
        // The limit of 3000 frames lets the assertions fail if the last hit never comes, instead
        // of looping forever.
        for (int i = 0; i < 3000 && BattleContext.Camera.CloseUps.Shot is not { HasHit: true }; i++)
        {
            // Measuring stops when the battle is over, so this keeps the height in the last frame
            // of the ordinary view for comparison with the close-up.
            if (!BattleContext.IsOver) usual = MeasureHeight();
            Seconds(FrameTime);
        }
        Assert.That(BattleContext.Clock.isDeath, "the hit is seen in slow motion");
        Assert.That(MeasureHeight(), Is.GreaterThan(usual * 1.2f));

        // Projects the feet and the top of the colossal to the screen and returns the distance
        // between them, which grows when the camera comes closer.
        float MeasureHeight()
        {
            var (place, camera) = (colossal.Transform.Position, BattleContext.Camera);
            var head = place + new Vector3(0, VisualSize.Of(colossal).Height, 0);
            return camera.getUICameraPos(head).Y - camera.getUICameraPos(place).Y;
        }
    }
}
