/*
 * Runs whole matches through LeagueExhibit and checks their end and the start of their clock. The
 * first test advances frames until a result exists and compares it with the heroes still standing.
 * Standing counts the living heroes of one side.
 */
namespace Fablemarch.Game.Tests;

/// <summary>Complete matches between two lineups.</summary>
public sealed class DuelTests : GameBed
{
    [TestCase("league", 60)]
    [TestCase("friendly", 5)]
    [TestCase("tombstone", 60)]
    public void Match_ends_when_the_last_hero_of_one_side_has_fallen(string mode, int rank)
    {
        var settings = new Settings();
        foreach (string option in (string[])[$"mode={mode}", $"hero={rank}", "seed=3"]) settings.Add(option);
        var match = new LeagueExhibit();
        match.Open(Loop, settings);
        (int Own, int Others)? left = null;
        while (match.Result == null && Loop.Clock.Now < 400)
        {
            Loop.Advance(FrameTime);
            // Counts the survivors once, in the first frame in which the battle is over, so later
            // changes on the field don't matter.
            if (BattleContext.IsOpen && BattleContext.IsOver)
                left ??= (Standing(isBlue: true), Standing(isBlue: false));
        }
        Assert.That(match.Result, Is.Not.Null);
        // One side must have nobody left, and ours must stand exactly if the match is won: 2
        // against 0 gives (0, true), 0 against 3 gives (0, false).
        Assert.That((Math.Min(left!.Value.Own, left.Value.Others), left.Value.Own > 0),
            Is.EqualTo((0, match.Result!.IsWon)));
        Assert.That(left.Value.Own + left.Value.Others, Is.GreaterThan(0));
        Assert.That(match.Result.Seconds, Is.LessThan(290), "the time isn't over");
    }

    [Test]
    public void Time_of_a_match_begins_when_the_heroes_fight()
    {
        Loop.View.HasWindow = true;
        new LeagueExhibit().Open(Loop, new Settings());
        while (!BattleContext.IsOpen || BattleContext.Controller == null) Frame();
        while (!BattleContext.Clock.IsBattleStart()) Frame();
        Assert.That(BattleContext.Controller.isStart);
    }

    static int Standing(bool isBlue) =>
        BattleContext.Heroes.heros.Count(hero =>
            hero != null && hero.Get<StageAIHandler>()!.IsBlueTeam() == isBlue
            && !hero.Get<StageUnitStatus>()!.isDie());
}
