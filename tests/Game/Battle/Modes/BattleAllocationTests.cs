namespace Fablemarch.Game.Tests;

/// <summary>
/// A running battle allocates nothing, except for rare events: an entrance, a death, a new section, and anything that
/// is shown for the first time.
/// </summary>
public sealed class BattleAllocationTests : GameBed
{
    [TestCase("1-1", "7,2,53,58,42", 1)]
    // This battle has a boss, but no hero who could start a chain attack, because its film allocates.
    [TestCase("3-c1", "60,11,58,2,3", 40)]
    public void Steady_frames_of_a_visible_battle_allocate_almost_nothing(string stage, string lineup, int rank)
    {
        var player = new NullRenderer(Loop);
        Watch(); // The first battle loads what stays in memory.
        var frames = Watch();
        Assert.That(frames, Has.Count.GreaterThan(500));
        Assert.That(frames.Count(bytes => bytes > 0), Is.LessThan(frames.Count / 70), "number of frames that allocate");
        // When the battle ends, up to three frames allocate, because the result is written.
        Assert.That(frames.Order().SkipLast(3).Average(), Is.LessThan(6),
            "average number of allocated bytes per frame");

        List<long> Watch()
        {
            var battle = WorldBattleTests.Open(Loop, stage, "7", $"lineup={lineup}", $"rank={rank}");
            var steady = new List<long>();
            for (double end = Loop.Clock.Now + battle.Longest!.Value; battle.Result == null && Loop.Clock.Now < end;)
            {
                var roll = UnitCounts.Call();
                long before = GC.GetAllocatedBytesForCurrentThread();
                Loop.Advance(FrameTime);
                player.Render();
                long bytes = GC.GetAllocatedBytesForCurrentThread() - before;
                if (roll != null && roll == UnitCounts.Call()) steady.Add(bytes);
            }
            return steady;
        }
    }
}
