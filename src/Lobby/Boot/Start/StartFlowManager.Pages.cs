using System.Globalization;
using Fablemarch.Game.Kesto;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

// Finds and downloads new content packs.
public sealed partial class StartFlowManager
{
    const int PatchThreadNumber = 7; // Number of packs that are downloaded at the same time.
    const int MostTries = 11; // Number of attempts to download a pack. After that, it counts as failed.
    const float PauseAfterFailure = 2; // Real seconds until a failed download is repeated.
    const float Megabyte = 1 << 20; // In bytes.

    readonly List<string> patchFileList = [], failed = [];
    double fileSize;
    int patchingCount, busy;
    bool isNewWorld, isListRead, hasFailed;

    static Packs Packs => Packs.Of(Loop.Current);

    /// <summary>
    /// Asks whether to download the new content packs, then opens the lobby. If the player refuses, the game closes.
    /// </summary>
    public void StartPatchWithoutTutorial() => DownloadPacks(EnterLobby);

    /// <summary>
    /// Opens the lobby. Restarts the game instead if a pack contains tables or texts: the old ones have already been
    /// read, and the account's data depends on them.
    /// </summary>
    void EnterLobby()
    {
        if (isNewWorld) GameEnd.DestorySingletonAndGameStart(false);
        else GameMaster.Instance.SceneToUIFlow(View.main);
    }

    void DownloadPacks(Action whenThere)
    {
        var panel = Places.Enter("pages").Part("PopupPatch");
        panel.Part<Label>("Ask/Label").Key = SettingManager.Instance.IsSettingData
            ? "PATCH_CONTINUE"
            : "PATCH_CONTINUE_BACKGROUND_FIRST";
        panel.Part<Label>("Sheet/PopupPatchDesc").Key =
            string.Create(Lang.Notation, $"PATCH_UPDATE_WIFI_DESC|{fileSize:0.00}MB");
        panel.Part<Button>("Sheet/Answers/PopupPatchNO").Tapped = SceneUtil.Quit;
        panel.Part<Button>("Sheet/Answers/PopupPatchYES").Tapped = () => Run(PatchMulti(whenThere));
    }

    /// <summary>Finds the content packs to download, then shows the title screen.</summary>
    IEnumerator<Wait> FindChanges()
    {
        yield return Wait.For(ReadLists());
        if (!isListRead)
        {
            ShowPopupError(Lang.MSG("NetworkError"));
            yield break;
        }
        if (!IsNeedPatch && Resources.getAssetBundleNames() is [_, ..]
            && !(Resources.IsAssetsData() && Resources.readAssetsData()))
        {
            RegisterPacks();
        }
        NextScene();
    }

    /// <summary>
    /// Compares the stored content packs with the server's list to find those to download. Damaged packs count as
    /// changed; packs that aren't listed any more are deleted.
    /// </summary>
    IEnumerator<Wait> ReadLists()
    {
        var list = HttpTransport.Instance.Get(ContentManager.PATCH_URL_ASSETBUNDLE + "AssetBundles", RequestTimeout);
        var sizes = HttpTransport.Instance.Get(ContentManager.PATCH_URL_ASSETBUNDLE + "filesize.json", RequestTimeout);
        yield return Wait.Until(() => list.IsDone && sizes.IsDone);
        isListRead = false;
        if (list.Error != null || sizes.Error != null) yield break;
        if (ReadList(list.Text) is not { } manifest || Read<FileData>(sizes.Text)?.fileSizeList is not { } files)
            yield break;
        isListRead = true;
        Resources.setAssetBundleManifest(manifest);
        var gone = PackFolder.Names.Except(manifest.Names).ToList();
        if (gone.Count > 0)
        {
            Resources.SetPatch(true);
            gone.ForEach(PackFolder.Remove);
            OpenPacks();
        }

        patchFileList.Clear();
        patchFileList.AddRange(
            manifest.Names.Where(name => !IsVersionCached(name) && !Packs.IsGivenUp(name, manifest.HashOf(name))));
        var bySize = files.GroupBy(file => file.id).ToDictionary(same => same.Key, same => same.Last().size);
        fileSize = patchFileList.Sum(name => bySize.GetValueOrDefault(name[(name.LastIndexOf('/') + 1)..])) / Megabyte;
        IsNeedPatch = patchFileList.Count > 0;
    }

    static bool IsVersionCached(string name) => (PackFolder.AreRejected || Packs.Find(name) != null)
        && PackFolder.HashOf(name) == Resources.GetAssetBundleHash(name).ToString("x32", CultureInfo.InvariantCulture);

    /// <summary>
    /// Downloads the new content packs, several at the same time. A retry after an error downloads only the missing
    /// ones.
    /// </summary>
    IEnumerator<Wait> PatchMulti(Action whenThere)
    {
        var progress = Places.Enter("fetching").GetBelow<GameLoadingUI>()!;
        Resources.SetPatch(true);
        Resources.removeAssetsData();
        failed.Clear();
        (patchingCount, busy) = (0, 0);
        progress.SetAllProgress(0, patchFileList.Count, isDownload: true);
        foreach (string name in patchFileList.ToList())
        {
            yield return Wait.Until(() => busy < PatchThreadNumber);
            busy++;
            Start(CoPatchFile(name, progress));
        }
        yield return Wait.Until(() => busy == 0);
        OpenPacks();
        if (!PackFolder.AreRejected) failed.AddRange(RegisterPacks().Except(failed));
        isNewWorld |= patchFileList.Exists(name => Packs.Find(name)?.AssetNames.Any(IsWorld) == true);
        failed.RemoveAll(name => Packs.IsGivenUp(name, Resources.GetAssetBundleHash(name)));
        if (failed.Count == 0) GoOn(whenThere);
        else if (hasFailed) GoOnWithout(failed, whenThere);
        else ShowPopupError(Lang.Format("PATCH_PACKS_FAILED", failed.Count), () => Run(TryAgain(whenThere)));
        hasFailed = failed.Count > 0;
    }

    /// <summary>
    /// Downloads the missing packs again. Reads the list first, because the server may have other packs by now.
    /// </summary>
    IEnumerator<Wait> TryAgain(Action whenThere)
    {
        Places.Enter("fetching");
        yield return Wait.For(ReadLists());
        if (isListRead) yield return Wait.For(PatchMulti(whenThere));
        else ShowPopupError(Lang.MSG("NetworkError"), () => Run(TryAgain(whenThere)));
    }

    void GoOn(Action whenThere)
    {
        IsNeedPatch = false;
        if (Packs.AreOpen) PackRollback.Watch(Loop);
        whenThere();
    }

    /// <summary>
    /// Tells the player that the game goes on without some packs. The next start of the program tries to download them
    /// again.
    /// </summary>
    void GoOnWithout(List<string> missing, Action whenThere)
    {
        foreach (string name in missing)
        {
            Loop.Log.Warn($"The game goes on without the pack {name}: it can't be downloaded or opened.");
            Packs.GiveUp(name, Resources.GetAssetBundleHash(name));
        }
        ShowPopupError(Lang.Format("PATCH_PACKS_LEFT_OUT", missing.Count), () => GoOn(whenThere),
            answer: "START_GO_ON");
    }

    IEnumerator<Wait> CoPatchFile(string name, GameLoadingUI progress)
    {
        string place = FileInOutput.pathForDocumentsFile($"{name.Replace('/', '-')}.coming");
        for (int tries = 1; ; tries++)
        {
            var download = HttpTransport.Instance.Fetch(ContentManager.PATCH_URL_ASSETBUNDLE + name, place,
                ContentManager.GetPatchTimeout());
            while (!download.IsDone)
            {
                progress.SetProgress(download.Progress);
                yield return Wait.Frame;
            }
            if (download.Error == null && InstallPack(name, place)) break;
            if (tries == MostTries)
            {
                failed.Add(name);
                busy--;
                yield break;
            }
            yield return Wait.RealSeconds(PauseAfterFailure);
        }
        busy--;
        patchingCount++;
        progress.SetAllProgress(patchingCount, patchFileList.Count, isDownload: true);
        progress.SetProgressText((float)patchingCount / patchFileList.Count);
    }

    /// <summary>Moves a downloaded pack to its folder.</summary>
    /// <returns>False if the file has the wrong content or can't be stored.</returns>
    bool InstallPack(string name, string file)
    {
        var meant = Resources.GetAssetBundleHash(name);
        try
        {
            using (var stream = File.OpenRead(file))
                if (AssetBundle.HashOf(stream) != meant) return false;
            PackFolder.Take(name, file, meant);
            return true;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Loop.Log.Warn(fault.Message);
            return false;
        }
    }

    /// <summary>
    /// Whether a file contains game data: tables, texts or raw data. The game has already read these files, so it must
    /// restart after a change.
    /// </summary>
    static bool IsWorld(string path) =>
        path.StartsWith("tables/") || path.StartsWith("texts/") || path.StartsWith("raw/");

    /// <summary>
    /// Registers the files of all content packs with the asset loader.
    /// </summary>
    /// <returns>Names of the packs that were not found.</returns>
    static List<string> RegisterPacks()
    {
        var missing = new List<string>();
        foreach (string name in Resources.getAssetBundleNames()!)
        {
            if (Packs.Find(name) is not { } pack) missing.Add(name);
            else Resources.Patch(name, pack);
        }
        Resources.saveAssetsData();
        return missing;
    }

    /// <summary>
    /// Opens the downloaded content packs and loads the texts again, because the packs may contain new ones.
    /// </summary>
    void OpenPacks()
    {
        Resources.SetPatch(false);
        var language = InterfaceLanguage.Get(Loop);
        try
        {
            language.SetLanguage(language.Texts.Language);
            Typeface.LoadAll(Loop);
        }
        catch (FormatException fault) when (Packs.AreOpen)
        {
            Packs.Reject(fault.Message);
            language.SetLanguage(language.Texts.Language);
        }
    }

    AssetBundleManifest? ReadList(string text)
    {
        try
        {
            return AssetBundleManifest.Read(text);
        }
        catch (FormatException fault)
        {
            Loop.Log.Warn(fault.Message);
            return null;
        }
    }

    sealed record FileData(FileSize[] fileSizeList);

    sealed record FileSize(string id, long size);
}
