namespace Fablemarch.Game;

/// <summary>
/// Loads object templates, pictures and texts by name. <see cref="Resources"/> caches each result, including missing
/// assets.
/// </summary>
public sealed class LoadingAssets : Component
{
    [FixedName] public SceneObject? getTemplate(string name) => Resources.Load<SceneObject>(name);

    [FixedName] public Sprite? getSprite(string path) => Resources.Load<Sprite>(path);

    [FixedName] public string? getTextAsset(string path) => Resources.Load<string>(path);
}
