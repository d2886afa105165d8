namespace Fablemarch.Game;

/// <summary>Base class of asset managers that load only the content shipped with the game, without packs.</summary>
public abstract class ShippedAssets : IAssetManager
{
    bool patch;

    public void setAssetBundleManifest(AssetBundleManifest manifest) { }

    public bool IsSceneLoadingEnd() => true;

    public string[]? getAssetBundleNames() => null;

    public object? Load(string path) => Load(path, typeof(SceneObject));

    public virtual object? Load(string path, Type type) => Find(path, type);

    public UInt128 GetAssetBundleHash(string bundleName) => 0;

    public void SearchScene(string sceneName) { }

    public void LoadSearchScene(string sceneName, List<string>? bundleNames) { }

    public void Patch(string bundleName, AssetBundle bundle) { }

    public void InitClearScene() { }

    public void ClearScene() { }

    public bool IsAssetsData() => false;

    public bool readAssetsData() => false;

    public void removeAssetsData() { }

    public void saveAssetsData() { }

    public void SetPatch(bool patch) => this.patch = patch;

    public bool GetPatch() => patch;

    public abstract AssetLoad? LoadAsync(string path, Type type);

    /// <summary>
    /// Finds an asset by name. Object templates are searched in the folders "templates" and "units", pictures also in
    /// "icons".
    /// </summary>
    public static object? Find(string path, Type type)
    {
        var (assets, cache) = (Loop.Current.Assets, Loop.Current.StringCache);
        if (type == typeof(SceneObject))
            return assets.Load(type, cache.Get($"templates/{path}")) ?? assets.Load(type, cache.Get($"units/{path}"))
                ?? assets.Load(type, path);
        return assets.Load(type, path)
            ?? (type == typeof(Sprite) ? assets.Load(type, cache.Get($"icons/{path}")) ?? Face(path) : null);
    }

    /// <summary>Portrait of a unit, drawn from its 3D figure; null if the path doesn't name a portrait.</summary>
    static Sprite? Face(string path)
    {
        const string FacePrefix = "face/f_";
        if (!path.StartsWith(FacePrefix, StringComparison.Ordinal)) return null;
        string figure = path[FacePrefix.Length..];
        return Loop.Current.Assets.Text($"figures/{figure}.json") == null
            ? null
            : Portraits.Of(Loop.Current).Still(figure, PortraitCrop.Face);
    }
}
