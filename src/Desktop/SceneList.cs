namespace Fablemarch.Desktop;

/// <summary>The scenes that <c>--scene</c> can open. Releases have only the game itself; other builds have those of Fablemarch.Tools, too.</summary>
partial class SceneList
{
    public virtual IReadOnlyList<Exhibit> All { get; } = [new GameStartExhibit()];

    /// <summary>The list for this build.</summary>
    public static SceneList Get()
    {
        var scenes = new SceneList();
        UseTools(ref scenes);
        return scenes;
    }

    /// <param name="name">One of <see cref="All"/>.</param>
    public virtual Exhibit Open(Loop loop, Settings settings, string name)
    {
        var scene = All.First(scene => scene.Name == name);
        scene.Open(loop, settings);
        return scene;
    }

    /// <summary>Messages about options of <c>--set</c> that had no effect.</summary>
    public virtual IEnumerable<string> GetUnusedOptions(Settings settings) => settings.Unasked.Select(name => $"--set {name}: nothing asks for it");

    /// <summary>Replaces the list by that of the tools. Releases leave out the file that implements this, and the call then does nothing.</summary>
    static partial void UseTools(ref SceneList scenes);
}
