namespace Fablemarch.Game;

/// <summary>Serves assets that are asked for again and again. <see cref="Resources"/> keeps each of them, also the result that there is none.</summary>
public sealed class LoadingAssets : Component
{
    [FixedName] public SceneObject? getTemplate(string name) => Resources.Load<SceneObject>(name);

    [FixedName] public Sprite? getSprite(string path) => Resources.Load<Sprite>(path);

    [FixedName] public string? getTextAsset(string path) => Resources.Load<string>(path);
}
