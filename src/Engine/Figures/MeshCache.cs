namespace Fablemarch.Engine;

/// <summary>
/// Builds the meshes of figures and stages in the background before they are shown, and drops them when nothing shows
/// them any more.
/// </summary>
public sealed class MeshCache
{
    readonly Loop loop;
    readonly Models models;
    readonly HashSet<LazyMesh> building = [];
    readonly List<WeakReference<LazyMesh>> built = [];
    int wishes;

    internal MeshCache(Loop loop, Models models) => (this.loop, this.models) = (loop, models);

    /// <summary>
    /// Builds a model in the background and passes it to a callback in a later frame, or null if that fails. The model
    /// isn't added to the asset cache. Without a window, its mesh isn't built yet.
    /// </summary>
    public void Build(string model, Action<Model?> take) => loop.RunInBackground(() =>
    {
        var whole = Load(() => models.Load(model));
        loop.Post(() => take(whole));
    });

    /// <summary>Whether a requested mesh is still being built.</summary>
    public bool IsBuilding => building.Count > 0;

    /// <summary>
    /// Frees meshes that no visible figure or stage uses; their models stay loaded. Some of the most recently requested
    /// ones are kept in case the player returns. PERF: on a normal day a player sees 150 figures and places, which
    /// would take 40 MB. Building a mesh again takes 1 to 40 ms in the background.
    /// </summary>
    /// <param name="left">Bytes of unused meshes that may stay.</param>
    public void FreeUnused(int left = 6 << 20)
    {
        int before = wishes;
        foreach (var figure in loop.View.Figures) figure.Model?.Wanted = ++wishes;
        foreach (var ground in loop.View.Stages) ground.Stage?.Wanted = ++wishes;
        var known = new List<LazyMesh>(built.Count);
        foreach (var reference in built)
            if (reference.TryGetTarget(out var mesh) && mesh.IsBuilt) known.Add(mesh);
        built.Clear();
        foreach (var mesh in known.OrderByDescending(mesh => mesh.Wanted))
        {
            bool isVisible = mesh.Wanted > before;
            if (!isVisible) left -= mesh.Bytes;
            if (isVisible || left >= 0) built.Add(new(mesh));
            else mesh.Forget();
        }
    }

    /// <summary>
    /// Starts to build a mesh in the background, unless that has happened. Returns whether it can be drawn already;
    /// without a window, always true.
    /// </summary>
    public bool Prepare(LazyMesh wanted) => Request(wanted)!.IsBuilt || !loop.View.HasWindow;

    /// <summary>
    /// Starts to build a mesh in the background before it is drawn, so that no frame has to wait. Without a window this
    /// does nothing.
    /// </summary>
    internal T? Request<T>(T? wanted) where T : LazyMesh
    {
        if (!loop.View.HasWindow || wanted == null) return wanted;
        wanted.Wanted = ++wishes;
        if (!wanted.IsBuilt && building.Add(wanted)) Build(wanted);
        return wanted;
    }

    // PERF: in a method of its own, because the closure would make garbage for each figure that is shown.
    void Build(LazyMesh wanted) => loop.RunInBackground(() =>
    {
        Load(() => wanted);
        loop.Post(() =>
        {
            building.Remove(wanted);
            built.Add(new(wanted));
            FreeUnused();
        });
    });

    /// <summary>Loads a model or stage and, if there is a window, builds its mesh at once.</summary>
    T? Load<T>(Func<T?> load) where T : LazyMesh
    {
        try
        {
            var loaded = load();
            if (loaded != null && loop.View.HasWindow) _ = loaded.Vertices;
            return loaded;
        }
        catch (Exception fault) // An exception in the background would be lost.
        {
            loop.Post(() => loop.Log.Fault(fault, null));
            return null;
        }
    }
}
