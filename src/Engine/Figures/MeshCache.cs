namespace Fablemarch.Engine;

/// <summary>What figures and grounds are seen by: built beside the game when somebody will look, and let go when nobody does.</summary>
public sealed class MeshCache
{
    readonly Loop loop;
    readonly Models models;
    readonly HashSet<LazyMesh> building = [];
    readonly List<WeakReference<LazyMesh>> built = [];
    int wishes;

    internal MeshCache(Loop loop, Models models) => (this.loop, this.models) = (loop, models);

    /// <summary>Builds a model beside the game and hands it over in a later frame; nobody keeps it for others.</summary>
    public void Build(string model, Action<Model?> take) => loop.RunInBackground(() =>
    {
        var whole = Whole(() => models.Load(model));
        loop.Post(() => take(whole));
    });

    /// <summary>Whether something is still on its way that somebody will look at.</summary>
    public bool IsBuilding => building.Count > 0;

    /// <summary>Lets go of meshes that nobody sees, though not of their templates; only those last wanted stay, for whoever comes right back.
    /// PERF: a day leads past 150 figures and places, which would take 40 MB. Building one again takes 1 to 40 ms, beside the game.</summary>
    /// <param name="left">So many bytes of them stay.</param>
    public void FreeUnused(int left = 6 << 20)
    {
        int before = wishes;
        foreach (var figure in loop.View.Figures) figure.Model?.Wanted = ++wishes;
        foreach (var ground in loop.View.Stages) ground.Stage?.Wanted = ++wishes;
        LazyMesh[] latest =
            [.. from known in built let one = known.TryGetTarget(out var it) ? it : null where one is { IsBuilt: true } orderby one.Wanted descending select one];
        built.Clear();
        foreach (var one in latest)
        {
            if (one.Wanted > before || (left -= one.Bytes) >= 0) built.Add(new(one));
            else one.Forget();
        }
    }

    /// <summary>Somebody will look at it: its mesh is built meanwhile, and no frame waits for it.</summary>
    internal T? Request<T>(T? wanted) where T : LazyMesh
    {
        if (!loop.View.HasWindow || wanted == null) return wanted;
        wanted.Wanted = ++wishes;
        if (!wanted.IsBuilt && building.Add(wanted)) Build(wanted);
        return wanted;
    }

    // PERF: a method of its own, or each figure that is shown would make garbage.
    void Build(LazyMesh wanted) => loop.RunInBackground(() =>
    {
        Whole(() => wanted);
        loop.Post(() =>
        {
            building.Remove(wanted);
            built.Add(new(wanted));
            FreeUnused();
        });
    });

    T? Whole<T>(Func<T?> load) where T : LazyMesh
    {
        try
        {
            var loaded = load();
            if (loaded != null) _ = loaded.Vertices;
            return loaded;
        }
        catch (Exception fault) // Nobody beside the game would hear of it.
        {
            loop.Post(() => loop.Log.Fault(fault, null));
            return null;
        }
    }
}
