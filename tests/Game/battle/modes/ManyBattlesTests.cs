/*
 * Compares the state of the game after ten battles with that after three, all fought in the same
 * loop without a restart. Components are listed from the whole scene tree except the pool, and
 * both their number and the handlers in their fields are derived from that list. Weights come from
 * the census and are judged only as a total.
 */
namespace Fablemarch.Game.Tests;

/// <summary>Whoever plays all evening plays as smoothly as in the first battle.</summary>
public sealed class ManyBattlesTests : GameBed
{
    const int Hair = 5_000; // Bytes: a list may find that it needs more room.

    [Test]
    public void The_tenth_battle_leaves_no_more_behind_than_the_third()
    {
        Fight(3);
        var (objects, handlers, memory) = (Objects(), Handlers(), Census.Weigh(Loop));
        Fight(7);
        var now = Census.Weigh(Loop);
        // Growth of one kind may be offset by another that shrank. The list from More only
        // explains a failure and doesn't decide it.
        Assert.That(now.Values.Sum(), Is.LessThan(memory.Values.Sum() + Hair), string.Join(", ", More(memory, now)));
        Assert.That(More(objects, Objects()), Is.Empty, "objects");
        Assert.That(More(handlers, Handlers()), Is.Empty, "handlers");
    }

    void Fight(int battles)
    {
        for (int i = 0; i < battles; i++) WorldBattleTests.Fight(Loop, "1-1", "7");
    }

    /// <summary>
    /// With 2 before and 3 after, the entry reads "name: 2, then 3". An empty result means that
    /// nothing grew.
    /// </summary>
    static IEnumerable<string> More(Dictionary<string, int> before, Dictionary<string, int> after) =>
        from one in after
        let known = before.GetValueOrDefault(one.Key)
        where one.Value > known
        select $"{one.Key}: {known}, then {one.Value}";

    Dictionary<string, int> Objects() => Components().CountBy(component => $"{component}").ToDictionary();

    /// <summary>
    /// Components with the same text share a key, so their subscribers are added up: two with 1 and
    /// 3 handlers give 4. A field without handlers gives 0.
    /// </summary>
    Dictionary<string, int> Handlers()
    {
        var own = from component in Components()
                  from field in Census.Fields(component.GetType())
                  where field.FieldType.IsSubclassOf(typeof(Delegate))
                  select ($"{component}.{field.Name}", field.GetValue(component) as Delegate);
        var shared = from field in StaticFields.All select ($"{field.DeclaringType!.Name}.{field.Name}", field.GetValue(null) as Delegate);
        return own.Concat(shared).GroupBy(one => one.Item1)
            .ToDictionary(group => group.Key, group => group.Sum(one => one.Item2?.GetInvocationList().Length ?? 0));
    }

    List<Component> Components()
    {
        var all = new List<Component>();
        Loop.Scenes.Root.CollectBelow(all, hiddenToo: true);
        var pool = ObjectPool.Instance.Object; // It keeps as many of each as were ever needed at once.
        // Handlers uses this list as well, so the delegates of pooled components are left out
        // along with the components themselves.
        all.RemoveAll(component => component.Object.IsBelow(pool));
        return all;
    }
}
