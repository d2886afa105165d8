namespace Fablemarch.Game.Tests;

/// <summary>Memory and number of objects stay constant over many battles.</summary>
public sealed class BattleMemoryTests : GameBed
{
    const int Hair = 5_000; // Allowed growth in bytes, because lists may enlarge their buffers.

    [Test]
    public void Tenth_battle_leaves_no_more_in_memory_than_the_third()
    {
        Fight(3);
        var objects = Objects(Loop);
        var handlers = EventHandlers.Count(Components(Loop));
        var memory = ObjectCounter.MeasureSizes(Loop);
        Fight(7);
        var now = ObjectCounter.MeasureSizes(Loop);
        Assert.That(now.Values.Sum(), Is.LessThan(memory.Values.Sum() + Hair),
            string.Join(", ", EventHandlers.FindGrowth(memory, now)));
        Assert.That(EventHandlers.FindGrowth(objects, Objects(Loop)), Is.Empty, "objects");
        Assert.That(EventHandlers.FindGrowth(handlers, EventHandlers.Count(Components(Loop))), Is.Empty, "handlers");
    }

    void Fight(int battles)
    {
        for (int i = 0; i < battles; i++) WorldBattleTests.Fight(Loop, "1-1", "7");
    }

    internal static Dictionary<string, int> Objects(Loop loop) =>
        Components(loop).CountBy(component => $"{component}").ToDictionary();

    internal static List<Component> Components(Loop loop)
    {
        var all = new List<Component>();
        loop.Scenes.Root.CollectBelow(all, hiddenToo: true);
        var pool = ObjectPool.Instance.Object; // The pool keeps the highest number of objects that were needed at once.
        all.RemoveAll(component => component.Object.IsBelow(pool));
        return all;
    }
}
