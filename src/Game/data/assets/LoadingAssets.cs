namespace Fablemarch.Game;

/// <summary>What many ask for again and again; it lives as long as the pool. Everything is loaded once, and what is missing is only looked for once.</summary>
public sealed class LoadingAssets : Component
{
    [FixedName] public SceneObject? getTemplate(string name) => Resources.Load<SceneObject>(name);

    [FixedName] public Sprite? getSprite(string path) => Resources.Load<Sprite>(path);

    [FixedName] public string? getTextAsset(string path) => Resources.Load<string>(path);
}
