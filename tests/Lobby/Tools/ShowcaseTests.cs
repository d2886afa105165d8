namespace Fablemarch.Lobby.Tests;

/// <summary>The battle of the showcase scene.</summary>
public sealed class ShowcaseTests : GameBed
{
    [Test]
    public void Fight_in_the_showcase_allocates_nothing()
    {
        Gallery.Open("showcase");
        Seconds(20);
        Assert.That(MeasureGarbage(20), Is.Zero);
    }
}
