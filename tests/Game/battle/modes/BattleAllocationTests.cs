namespace Fablemarch.Game.Tests;

/// <summary>Fighting makes no garbage; only rare events may: an entrance, a death, a new section, something shown for the very first time.</summary>
public sealed class GarbageTests : GameBed
{
    [TestCase("1-1", "7,2,53,58,42", 1)]
    [TestCase("3-c1", "60,11,58,2,3", 40)] // With a boss, and nobody who begins an ending: that film is shown once.
    public void The_steady_frames_of_a_watched_battle_make_next_to_none(string stage, string lineup, int rank)
    {
        var player = new NullRenderer(Loop);
        Watch(); // What the game loads once and keeps is no garbage of a battle.
        var frames = Watch();
        Assert.That(frames, Has.Count.GreaterThan(500));
        Assert.That(frames.Count(bytes => bytes > 0), Is.LessThan(frames.Count / 70), "frames with garbage");
        Assert.That(frames.Average(), Is.LessThan(6), "bytes a frame");

        List<long> Watch()
        {
            var battle = WorldBattleTests.Open(Loop, stage, "7", $"lineup={lineup}", $"rank={rank}");
            var steady = new List<long>();
            for (double end = Loop.Clock.Now + battle.Longest!.Value; battle.Result == null && Loop.Clock.Now < end;)
            {
                var roll = UnitCounts.Call();
                long before = GC.GetAllocatedBytesForCurrentThread();
                Loop.Advance(FrameTime);
                player.Look();
                long bytes = GC.GetAllocatedBytesForCurrentThread() - before;
                if (roll != null && roll == UnitCounts.Call()) steady.Add(bytes);
            }
            return steady;
        }
    }
}
