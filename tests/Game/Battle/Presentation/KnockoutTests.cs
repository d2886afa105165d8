/*
 * Checks in a league match that the figures run ahead of the slowed match after a knockout and
 * that this lead is gone later.
 */
namespace Fablemarch.Game.Tests;

public sealed class KnockoutTests : BattleBed
{
    protected override GameMaster.SceneType Scene => GameMaster.SceneType.LEAGUE;

    [Test]
    public void Figures_move_on_after_a_knockout_while_the_match_almost_stands_still()
    {
        Loop.View.HasWindow = true;
        var time = Field.gameTimeManager;
        time.playSlowCamera(0.05f);
        Seconds(0.2f);
        Assert.That(time.Ahead, Is.Zero);
        Seconds(0.7f);
        // The lead starts only after a short delay: none at 0.2 s, more than 0.1 at 0.9 s.
        Assert.That((Loop.Clock.Scale, time.Ahead > 0.1f), Is.EqualTo((0.05f, true)));
        Seconds(2);
        Assert.That((time.Ahead, Loop.Clock.ShownDelta), Is.EqualTo((0f, Loop.Clock.Delta)));
    }
}
