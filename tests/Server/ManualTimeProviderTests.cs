/*
 * Checks that moving the manual clock forward rings each timer at its own due time, not at the
 * time reached.
 */
namespace Fablemarch.Server.Tests;

public sealed class ManualTimeProviderTests
{
    [Test]
    public void Timers_fire_in_order_at_their_own_time()
    {
        var time = new ManualTimeProvider(DateTime.UnixEpoch);
        var rung = new List<string>();
        using var often = time.CreateTimer(_ => Ring("often"), null, TimeSpan.FromSeconds(2), TimeSpan.FromSeconds(2));
        using var once = time.CreateTimer(_ => Ring("once"), null, TimeSpan.FromSeconds(3), Timeout.InfiniteTimeSpan);
        // Disposed before its first second is up, so it must not ring.
        time.CreateTimer(_ => Ring("never"), null, TimeSpan.FromSeconds(1), TimeSpan.Zero).Dispose();
        time.Reach(DateTime.UnixEpoch.AddSeconds(5));
        // Going back is ignored: the clock stays at 5.
        time.Reach(DateTime.UnixEpoch);
        Assert.That(rung, Is.EqualTo(new[] { "often 2", "once 3", "often 4" }));
        Assert.That(time.GetUtcNow().Second, Is.EqualTo(5));
        // Reach aims at the shown time, offset included, so the result is three hours and not
        // four.
        time.Off = TimeSpan.FromHours(1);
        time.Reach(DateTime.UnixEpoch.AddHours(3));
        Assert.That(time.GetUtcNow(), Is.EqualTo(DateTimeOffset.UnixEpoch.AddHours(3)), "the shown time");

        void Ring(string who) => rung.Add($"{who} {time.GetUtcNow().Second}");
    }
}
