/*
 * Fights the same battle ten times in one loop and takes stock after the third and the tenth:
 * components by name, event handlers by field, and measured sizes. Each stock is a dictionary from
 * a text key to a number, so More can compare any two of them. Handlers and component counts may
 * not grow for a single key, while sizes are compared as one sum with a small allowance.
 */
namespace Fablemarch.Game.Tests;

/// <summary>Memory and number of objects stay constant over many battles.</summary>
public sealed class BattleMemoryTests : GameBed
{
    const int Hair = 5_000; // Allowed growth in bytes, because lists may enlarge their buffers.

    [Test]
    public void Tenth_battle_leaves_no_more_in_memory_than_the_third()
    {
        // What the first three battles load and keep is already part of the baseline, so only
        // growth during the later seven counts.
        Fight(3);
        var (objects, handlers, memory) = (Objects(), Handlers(), ObjectCounter.MeasureSizes(Loop));
        Fight(7);
        var now = ObjectCounter.MeasureSizes(Loop);
        Assert.That(now.Values.Sum(), Is.LessThan(memory.Values.Sum() + Hair), string.Join(", ", More(memory, now)));
        Assert.That(More(objects, Objects()), Is.Empty, "objects");
        Assert.That(More(handlers, Handlers()), Is.Empty, "handlers");
    }

    void Fight(int battles)
    {
        for (int i = 0; i < battles; i++) WorldBattleTests.Fight(Loop, "1-1", "7");
    }

    /// <summary>
    /// A key that is new counts as 0 before, so it is reported too; one that shrank or vanished is
    /// not.
    /// </summary>
    static IEnumerable<string> More(Dictionary<string, int> before, Dictionary<string, int> after) =>
        from one in after
        let known = before.GetValueOrDefault(one.Key)
        where one.Value > known
        select $"{one.Key}: {known}, then {one.Value}";

    Dictionary<string, int> Objects() => Components().CountBy(component => $"{component}").ToDictionary();

    Dictionary<string, int> Handlers()
    {
        var own = from component in Components()
                  from field in ObjectCounter.Fields(component.GetType())
                  where field.FieldType.IsSubclassOf(typeof(Delegate))
                  select ($"{component}.{field.Name}", field.GetValue(component) as Delegate);
        // A static field is read without an instance. Whatever is no delegate becomes null here
        // and adds 0 to the sum below.
        var shared = from field in StaticFields.All select ($"{field.DeclaringType!.Name}.{field.Name}", field.GetValue(null) as Delegate);
        return own.Concat(shared).GroupBy(one => one.Item1)
            .ToDictionary(group => group.Key, group => group.Sum(one => one.Item2?.GetInvocationList().Length ?? 0));
    }

    List<Component> Components()
    {
        var all = new List<Component>();
        Loop.Scenes.Root.CollectBelow(all, hiddenToo: true);
        var pool = ObjectPool.Instance.Object; // The pool keeps the highest number of objects that were needed at once.
        all.RemoveAll(component => component.Object.IsBelow(pool));
        return all;
    }
}
