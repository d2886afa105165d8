namespace Fablemarch.Desktop;

/// <summary>
/// Scenes that the option <c>--scene</c> can open. Releases contain only the game itself; other builds also have the
/// scenes of Fablemarch.Tools.
/// </summary>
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

    /// <summary>Opens a scene.</summary>
    /// <param name="name">One of <see cref="All"/>.</param>
    public virtual Exhibit Open(Loop loop, Settings settings, string name)
    {
        var scene = All.First(scene => scene.Name == name);
        scene.Open(loop, settings);
        return scene;
    }

    /// <summary>Warnings about options of <c>--set</c> that no code has read.</summary>
    public virtual IEnumerable<string> GetUnusedOptions(Settings settings) =>
        settings.Unasked.Select(name => $"--set {name}: nothing asks for it");

    /// <summary>
    /// Replaces the list by that of Fablemarch.Tools. Releases don't include the implementation, so the call does
    /// nothing there.
    /// </summary>
    static partial void UseTools(ref SceneList scenes);
}
