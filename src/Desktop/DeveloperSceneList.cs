using Fablemarch.Tools;

namespace Fablemarch.Desktop;

/// <summary>List of all scenes in the developers' <see cref="Gallery"/>, for the option <c>--scene</c>.</summary>
sealed class DeveloperSceneList : SceneList
{
    Gallery? gallery;

    public override IReadOnlyList<Exhibit> All => Gallery.All;

    public override Exhibit Open(Loop loop, Settings settings, string name)
    {
        gallery = Gallery.Start(loop, settings);
        return gallery.Open(name);
    }

    public override IEnumerable<string> GetUnusedOptions(Settings settings) => gallery!.UnreadOptions;
}

partial class SceneList
{
    static partial void UseTools(ref SceneList scenes) => scenes = new DeveloperSceneList();
}
