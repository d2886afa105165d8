namespace Fablemarch.Game.Tests;

public sealed class ServerTimeTests : GameBed
{
    /// <param name="ahead">Seconds by which the server's clock is ahead of the device's.</param>
    [TestCase(0)]
    [TestCase(40)]
    [TestCase(-18000)]
    public void Quick_reply_corrects_the_clock_and_one_from_before_a_sleep_leaves_it_alone(int ahead)
    {
        Receive(ahead, took: 0.1);
        Assert.That(Difference(), Is.EqualTo(ahead).Within(1));
        Receive(ahead, took: 3600);
        Assert.That(Difference(), Is.EqualTo(ahead).Within(1));
        Receive(0, took: 0.1);
        Assert.That(Difference(), Is.Zero, "the player has set the device's clock");
    }

    static double Difference() => (ServerTime.Now - Loop.Current.Clock.Utc).TotalSeconds;

    /// <summary>Receives a reply that the server wrote as soon as the request was sent.</summary>
    void Receive(int ahead, double took)
    {
        var sent = Loop.Clock.Utc;
        Loop.Clock.Utc = sent.AddSeconds(took);
        ServerTime.Synchronize(sent.AddSeconds(ahead), sent);
    }
}
