/*
 * Opens the content packs that a scene needs and closes those no longer wanted. A pack sits in
 * open, or in toRelease while scenes change. InitClearScene moves all of them to toRelease,
 * LoadSearchScene takes back what the new scene shares and opens the rest over several frames, and
 * ClearScene closes what is left. Packs is told of each change, because it serves the files.
 */
namespace Fablemarch.Game;

// Which packs are open: those that the present scene uses, and those of the last one until it is known what the next takes over.
public sealed partial class AssetBundleCDNManager
{
    const int OpenedAtOnce = 8;

    readonly HashSet<string> missing = [];
    Dictionary<string, AssetBundle> open = [], toRelease = [];
    bool sceneReady;

    public bool IsSceneLoadingEnd() => sceneReady;

    public void SearchScene(string sceneName)
    {
        foreach (string pack in PacksOf(sceneName)) Opened(pack);
        sceneReady = true;
    }

    public void LoadSearchScene(string sceneName, List<string>? bundleNames)
    {
        sceneReady = false;
        Start(OpenAll([.. WithNeeds([.. PacksOf(sceneName), .. bundleNames ?? []])]));
    }

    /// <summary>
    /// The old toRelease is dropped unclosed, so ClearScene must have emptied it before.
    /// </summary>
    public void InitClearScene() => (toRelease, open) = (open, []);

    public void ClearScene()
    {
        foreach (var pack in toRelease.Values) Packs.Of(Loop).Remove(pack);
        toRelease.Clear();
    }

    protected override void OnDestroy()
    {
        CloseAll();
        base.OnDestroy();
    }

    void CloseAll()
    {
        // Two rounds: first what already waits for release, then what was still open.
        ClearScene();
        InitClearScene();
        ClearScene();
    }

    IEnumerable<string> PacksOf(string scene) => assetData.SceneList.Where(pack => pack.Value.Contains(scene.ToLowerInvariant())).Select(pack => pack.Key);

    IEnumerator<Wait> OpenAll(string[] packs)
    {
        TakeBack(packs); // Before the caller releases what nobody wants.
        // ToArray settles the choice before Open changes the dictionary. Twenty packs go as 8, 8
        // and 4, with a frame after each group.
        foreach (string[] some in packs.Where(pack => !open.ContainsKey(pack)).ToArray().Chunk(OpenedAtOnce))
        {
            foreach (string pack in some) Open(pack);
            yield return Wait.Frame;
        }
        sceneReady = true;
    }

    /// <summary>The pack with all that it needs; null when its file is not there.</summary>
    AssetBundle? Opened(string pack)
    {
        if (open.TryGetValue(pack, out var ready)) return ready;
        foreach (string needed in WithNeeds([pack])) Open(needed);
        return open.GetValueOrDefault(pack);
    }

    void Open(string pack)
    {
        // Without this, a pack that waits for release would be opened a second time.
        TakeBack([pack]);
        if (open.ContainsKey(pack) || missing.Contains(pack)) return;
        if (AssetBundle.Open(FileInOutput.pathForDocumentsFile(pack)) is not { } opened)
        {
            missing.Add(pack);
            Loop.Log.Warn($"The pack {pack} is missing or damaged: what came with the game takes its place.");
            return;
        }
        open[pack] = opened;
        Packs.Of(Loop).Add(opened);
    }

    void TakeBack(IEnumerable<string> packs)
    {
        foreach (string pack in packs)
            if (toRelease.Remove(pack, out var kept)) open[pack] = kept;
    }

    List<string> WithNeeds(IReadOnlyList<string> packs)
    {
        var all = new List<string>(packs.Distinct());
        // The list grows while it is walked, so needs of needs are found too. A circle ends
        // because known names are not added: if a needs b, and b needs a and c, the result is a,
        // b, c.
        for (int i = 0; i < all.Count; i++) all.AddRange((manifest?.NeedsOf(all[i]) ?? []).Where(need => !all.Contains(need)));
        return all;
    }
}
