/*
 * Checks what finished clan researches do to prices, gold and balls, and when a new research may
 * be started beside those that are running. ClanResearchEffects adds up the active researches for
 * a battle mode, and CheckStart compares a wish with the desk and returns a result, the research
 * it concerns and the time to wait.
 */
using Fablemarch.Rules;
using static Fablemarch.Rules.ClanResearchSlots;

namespace Fablemarch.Rules.Tests;

public sealed class ClanResearchSlotsTests
{
    /// <summary>
    /// A fixed moment is handed to each check, so the hours in the cases don't depend on the clock.
    /// </summary>
    static readonly DateTime now = new(2026, 5, 4, 12, 0, 0, DateTimeKind.Utc);

    [Test]
    public void Expired_research_has_no_effect_and_a_price_never_falls_below_zero()
    {
        // The last one ends exactly now and must already be without effect.
        ClanResearchEffects.ActiveResearch lasting = new(5, 10, DateTime.MaxValue), timed = new(4, 5, now.AddHours(1)),
            over = new(4, 50, now);
        ClanResearchEffects few = new([lasting, timed, over], now),
            many = new([lasting, timed, new(4, 95, DateTime.MaxValue)], now);
        // The percentages are added before they are taken off: 10 + 5 leave 0.85 of the price, and
        // 10 + 5 + 95 would leave less than nothing, so the result is 0. The world battle isn't
        // touched by either research.
        Assert.That(
            (few.PriceOf(ClanBuffModes.League), few.PriceOf(ClanBuffModes.World), many.PriceOf(ClanBuffModes.League)),
            Is.EqualTo((0.85f, 1f, 0f)));
        Assert.That(BattlePrices.Summon(rank: 1, tries: 1, count: 1, 0.72f), Is.EqualTo(216),
            "rounding errors don't raise the price");
    }

    [Test]
    public void Each_effect_of_a_research_applies_only_in_its_battle_modes()
    {
        var effects = new ClanResearchEffects(
            new[] { (1, 50), (2, 3), (7, 10) }.Select(one =>
                new ClanResearchEffects.ActiveResearch(one.Item1, one.Item2, DateTime.MaxValue)), now);
        // The 10 percent raise 250 gold to 275 in the world and leave the defence at 250.
        Assert.That(
            (effects.GoldInBalls, effects.Gold(ClanBuffModes.World, 250), effects.Gold(ClanBuffModes.Defence, 250)),
            Is.EqualTo((50, 275, 250)));
        Assert.That(
            new[] { (ClanBuffModes.Defence, 5), (ClanBuffModes.World, 5), (ClanBuffModes.Defence, 0) }.Select(one =>
                effects.Balls(one.Item1, one.Item2)), Is.EqualTo(new[] { 8, 5, 0 }),
                "a battle without balls gets no bonus");
    }

    /// <param name="working">Running researches: id, grade, and hours since the start.</param>
    [TestCase("", 104, 2, StartResult.Free, 0, 0)]
    [TestCase("102/1/1 103/1/1", 112, 1, StartResult.Free, 0, 0)]
    [TestCase("104/2/2", 114, 2, StartResult.GradeRests, 104, 1)]
    [TestCase("104/2/3", 114, 2, StartResult.ReplacesGrade, 104, 0)]
    [TestCase("104/2/1", 115, 3, StartResult.Free, 0, 0)]
    [TestCase("102/1/1", 102, 1, StartResult.Rests, 102, 2)]
    [TestCase("102/1/9", 102, 1, StartResult.BeginsAnew, 102, 0)]
    [TestCase("102/1/1 103/1/2 112/1/2.5", 113, 1, StartResult.AllRest, 112, 0.5)]
    [TestCase("102/1/1 103/1/9 112/1/2", 113, 1, StartResult.ReplacesOldest, 103, 0)]
    [TestCase("102/1/1 103/1/1 112/1/1", 101, 0, StartResult.Free, 0, 0)]
    public void Running_research_can_be_replaced_only_after_three_hours(string working, int id, int grade,
        StartResult start, int about, double wait)
    {
        RunningResearch[] desk = [.. working.Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(text => text.Split('/'))
            .Select(one =>
                new RunningResearch(int.Parse(one[0]), int.Parse(one[1]), now.AddHours(-double.Parse(one[2]))))];
        var check = CheckStart(desk, id, grade, now);
        // The wait is what is left of three hours, so a start 2.5 hours ago leaves 0.5, and a
        // start is allowed exactly when nothing is left. Grades have separate room: grade 1 takes
        // three researches at a time, and a full desk there doesn't hold up grade 0. Where no
        // running research is concerned, About is null and counts as id 0.
        Assert.That((check.Result, check.About?.Id ?? 0, check.Wait.TotalHours, check.IsAllowed),
            Is.EqualTo((start, about, wait, wait == 0)));
    }
}
