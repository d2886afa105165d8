/*
 * Runs the showcase for 20 seconds first, then requires that a further `Garbage(20)` comes to
 * zero.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>The showcase's fight.</summary>
public sealed class ShowcaseTests : GameBed
{
    [Test]
    public void The_fight_makes_no_garbage_whoever_strikes_falls_and_gets_up()
    {
        Gallery.Open("showcase");
        Seconds(20);
        Assert.That(Garbage(20), Is.Zero);
    }
}
