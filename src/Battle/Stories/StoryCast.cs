/*
 * Turns unit IDs into inactive scene objects whose name is the ID, and finds them again by that
 * name. Each call of Prepare stores its actors as one group; both Find methods return a match from
 * the earliest fitting group. Clear destroys the actors and empties the list, so that no later
 * search returns a destroyed one.
 */
using System.Globalization;

namespace Fablemarch.Battle;

/// <summary>
/// Creates the actors of story scenes, which are separate from the fighting units. Keeps them for later scenes.
/// </summary>
sealed class StoryCast
{
    readonly List<List<SceneObject>> sets = [];

    /// <summary>Creates hidden actors, in the order of the given unit IDs.</summary>
    public List<SceneObject> Prepare(IReadOnlyList<int> ids, SceneObject? stage)
    {
        var set = new List<SceneObject>();
        // IDs below 1, or without a unit or model, are skipped, so the group can be shorter than
        // the list.
        foreach (int id in ids)
            if (id > 0 && Make(id, stage) is { } actor) set.Add(actor);
        sets.Add(set);
        return set;
    }

    public SceneObject? Find(int id)
    {
        string name = NameOf(id);
        // The name must occur exactly once in a group: after Prepare([5, 5, 7]), Find(7) succeeds
        // there, but Find(5) passes over the group.
        return sets.Find(set => set.Count(IsWanted) == 1)?.Find(IsWanted);

        bool IsWanted(SceneObject actor) => actor.Name == name;
    }

    public List<SceneObject>? Find(IReadOnlyList<int> ids)
    {
        var names = ids.Select(NameOf).ToHashSet();
        // Order doesn't matter: [3, 4] also finds a group prepared as [4, 3], which keeps its own
        // order.
        return sets.Find(set => set.Count == ids.Count && set.TrueForAll(actor => names.Contains(actor.Name)));
    }

    public void Clear()
    {
        foreach (var actor in sets.SelectMany(set => set)) actor.Destroy();
        sets.Clear();
    }

    /// <summary>
    /// Needs an actor made here, because int.Parse throws on a name that isn't a number.
    /// </summary>
    public static int UnitOf(SceneObject actor) => int.Parse(actor.Name, CultureInfo.InvariantCulture);

    static string NameOf(int id) => id.ToString(CultureInfo.InvariantCulture);

    /// <summary>Creates an actor.</summary>
    static SceneObject? Make(int id, SceneObject? stage)
    {
        if (StageUnitScript.GET(id) is not { } unit
            || Resources.Load<SceneObject>(unit.template)?.Get<Figure>()?.Model is not { } model)
        {
            return null;
        }
        float size = unit.GetSize();
        var actor = new SceneObject(NameOf(id), stage) { Active = false };
        actor.Transform.LocalScale = new(size);
        // Scale and figure size multiply: unit size 2 and model size 3 give 1.5 here, and 2 * 1.5
        // = 3 on screen.
        var figure = actor.Add<Figure>();
        (figure.Model, figure.Size) = (model, model.Size / size); // The figure has the unit's size already.
        actor.Add<ClipPlayer>();
        actor.Add<ShadowScript>();
        actor.Add<SoundHandler>();
        if ((unit.kind == Unit.KIND.BOSS || Unit.isHeroDirectionKind(unit.kind))
            && new HeroData(id, 0, 0).Item is { } item)
        {
            ItemTransfromScript.EQUIP_ITEM(actor, id, item, ItemTransfromScript.Part.Auto, IsChangeItem: true);
        }
        return actor;
    }
}
