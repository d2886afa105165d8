using System.Globalization;
using System.Text.Json;
using Fablemarch.Game.Kesto;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Controls the steps from the start of the program to the sign-in: language, logo, title screen, version file, and the
/// search for new content packs.
/// </summary>
public sealed partial class StartFlowManager : Screen
{
    const float LogoTime = 2.5f; // Seconds for which the logo is shown.
    // Seconds for which the title is shown before the terms of use, if the player has to accept them.
    const float TitleTime = 2.5f;
    const float RequestTimeout = 10; // Longest wait for the version file and for the lists of packs, in seconds.

    /// <summary>Seconds after which nothing moves on the logo any more, so that long frames don't disturb it.</summary>
    const float LogoAnimationSeconds = 1.5f;

    static StartFlowManager? waiting;

    readonly Queue<Action> afterLogo = [];
    Coroutine? running;
    bool isLogoShown;
    int spriteIndex;

    public Version patchVersion { get; private set; } = new();

    /// <summary>Whether new content packs must be downloaded before the lobby.</summary>
    public bool IsNeedPatch { get; private set; }

    StartScreens Places => Object.Get<StartScreens>()!;

    LogInHandler Login => Object.Parent!.GetBelow<LogInHandler>(hiddenToo: true)!;

    /// <summary>
    /// Converts a version to a number that can be compared, so that 2.10 is higher than 2.9. Missing parts count as 0.
    /// </summary>
    public static int getVersion(string? version)
    {
        int[] parts = [.. (version ?? "").Split('.')
            .Select(part => int.TryParse(part, CultureInfo.InvariantCulture, out int number) ? number : 0), 0, 0];
        return parts[0] * 1_000_000 + parts[1] * 1000 + parts[2];
    }

    /// <summary>Shows the previous picture of the title screen.</summary>
    public void clickLeft() => Browse(-1);

    /// <summary>Shows the next picture of the title screen.</summary>
    public void clickRight() => Browse(1);

    /// <summary>Shows an error. The player can start again with the version file, or close the game.</summary>
    public void ShowPopupError(string text) => ShowPopupError(text, () => Run(ReadVersion()));

    /// <summary>
    /// Runs an action when the title screen is visible. The sign-in is prepared earlier, while the logo is still shown.
    /// </summary>
    public void AfterLogo(Action action)
    {
        if (isLogoShown) afterLogo.Enqueue(action);
        else action();
    }

    void ShowPopupError(string text, Action again, string answer = "START_RETRY") =>
        AfterLogo(() => OpenPopupError(text, again, answer));

    void OpenPopupError(string text, Action again, string answer)
    {
        running?.Stop();
        if (Waiting == null) Login.Object.Active = false;
        var panel = Places.Enter("trouble").Part("popupError");
        panel.Part<Label>("Sheet/Text").Text = text;
        panel.Part<Button>("Sheet/Answers/No").Tapped = SceneUtil.Quit;
        panel.Part<Label>("Sheet/Answers/Yes/Label").Key = answer;
        panel.Part<Button>("Sheet/Answers/Yes").Tapped = again;
    }

    protected override void OnCreate()
    {
        Mathfx.SetXOR(); // Creates the mask for protected numbers in memory. No such number may exist yet.
        Resources.SetAsssetManager();
        Lang.Instance.GetPatchMsg();
        ExceptionLogger.Instance.init();
        FirebaseAnalytics.Instance.Initialize(isThere: true);
        HttpAgent.LoginFailed = ShowPopupError;
        Interface.BackPressed += GoBack;
        Run(Begin());
    }

    protected override void OnDestroy()
    {
        if (Waiting == null) EndStart();
    }

    void EndStart()
    {
        HttpAgent.LoginFailed = null;
        Interface.BackPressed -= GoBack;
    }

    void Run(IEnumerator<Wait> steps)
    {
        running?.Stop();
        running = Start(steps);
    }

    static void GoBack()
    {
        if (!IgnoreClicks.isOn && !PopupManager.Instance.ClosePopup()) GameEnd.Show();
    }

    IEnumerator<Wait> Begin()
    {
        var settings = SettingManager.Instance.settingData;
        if (LogInHandler.Developer == "")
        {
            yield return Wait.Seconds(0.2f);
            if (!settings.IsLanguageChosen && !settings.HasPlayed) yield return Wait.For(ChooseLanguage());
            // Players who return from the lobby have already seen it.
            if (Game.Net.Http.Login.otp == null) yield return Wait.For(ShowLogo(settings.IsAgreed));
        }
        spriteIndex = settings.connectCount;
        ShowTitle();
        // A message about the accounts may be open since the start. The player reads it before he is asked for a name,
        // and after some of them the game ends.
        if (PopupManager.Instance.IsAnyOpen) yield return Wait.Until(() => !PopupManager.Instance.IsAnyOpen);
        if (isLogoShown)
        {
            isLogoShown = false;
            while (afterLogo.TryDequeue(out var action)) action();
            yield break;
        }
        // Shows the title before the terms of use cover it.
        if (LogInHandler.Developer == "" && !settings.IsAgreed) yield return Wait.Seconds(TitleTime);
        yield return Wait.For(ReadVersion());
    }

    IEnumerator<Wait> ChooseLanguage()
    {
        SoundManager.instance.StartBGMForPatch(); // The music continues on the title screen.
        var popup = Places.Enter("language").GetBelow<SelectLangPopup>()!;
        yield return Wait.Until(() => popup.IsChosen);
    }

    /// <param name="isKnown">Whether the player has signed in before. The sign-in is then prepared behind the
    /// logo.</param>
    IEnumerator<Wait> ShowLogo(bool isKnown)
    {
        var logo = Places.Enter("logo");
        yield return Wait.Seconds(LogoAnimationSeconds);
        isLogoShown = isKnown;
        if (isKnown) Start(ReadVersion());
        yield return Wait.Seconds(LogoTime - LogoAnimationSeconds);
        if (logo.GetBelow<TweenPlayer>() is { } player && player.Play("off"))
            yield return Wait.Until(() => player.Ended);
    }

    void ShowTitle()
    {
        Places.GoBack();
        var title = Places.Title;
        title.Part<Button>("mainPanel/Corners/clickLeft").Tapped = clickLeft;
        title.Part<Button>("mainPanel/Corners/clickRight").Tapped = clickRight;
        title.Part("mainPanel/SelectServerUI").Active = title.Part("mainPanel/Corners/GuestLoginText").Active = false;
        Browse(0);
        ShowVersion(patchVersion.asset_version);
        SoundManager.instance.StartBGMForPatch();
    }

    void ShowVersion(string content) => Places.Title.Part<Label>("mainPanel/Corners/VersionText").Text = 
        Lang.Format(PackFolder.AreRejected ? "PATCH_VERSION_WITHOUT" : "PATCH_VERSION",
            $"{Application} {content}".TrimEnd());

    static string Application => GameVersion.Short;

    /// <summary>Shows another picture on the title screen.</summary>
    void Browse(int by)
    {
        var pictures = Places.Title.Part("bimgs").Children;
        spriteIndex = (spriteIndex + by + pictures.Count) % pictures.Count;
        for (int i = 0; i < pictures.Count; i++) pictures[i].Active = i == spriteIndex;
    }

    IEnumerator<Wait> ReadVersion()
    {
        AfterLogo(Places.GoBack);
        var file = HttpTransport.Instance.Get(
            $"{ContentManager.PATCH_URL}version.json?v={Loop.VisualDice.Next().ToString(CultureInfo.InvariantCulture)}",
            RequestTimeout);
        yield return Wait.Until(() => file.IsDone);
        if (file.Error != null || Read<Version>(file.Text) is not { } version
            || !ContentManager.TakeGameServerUrl(version.For(Application).server_url))
        {
            ShowPopupError(Lang.MSG("NetworkError"));
            yield break;
        }
        patchVersion = version.For(Application);
        if (!SettingManager.Instance.IsSettingData) New.Request();
        AfterLogo(() => ShowVersion(patchVersion.asset_version));
        if (getVersion(Application) < getVersion(patchVersion.apk_version))
        {
            AfterLogo(ShowUpdate);
            yield break;
        }
        ContentManager.PATCH_URL_ASSETBUNDLE = $"{ContentManager.PATCH_URL}{patchVersion.path}/";
        yield return Wait.For(FindChanges());
    }

    /// <summary>Tells the player that this version is too old, and offers to open the store if there is one.</summary>
    void ShowUpdate()
    {
        var place = Places.Enter("trouble");
        place.Part("popupError").Active = false;
        var panel = place.Part("popupExitUI");
        panel.Active = true;
        panel.Part<Button>("Sheet/Answers/No").Tapped = SceneUtil.Quit;
        var store = panel.Part<Button>("Sheet/Answers/Yes");
        store.Object.Active = Installation.Store != "";
        store.Tapped = OnClickGoPlayStore;
    }

    public void OnClickGoPlayStore() => Loop.Device.Browse(Installation.Store);

    /// <summary>Shows the title screen and starts the sign-in.</summary>
    void NextScene()
    {
        AfterLogo(Places.GoBack);
        Login.Object.Active = false; // The sign-in may still be active after an error.
        Login.Object.Active = true;
        if (!IsNeedPatch && LogInHandler.Developer == "") Start(LobbyPreloader.Run(Loop));
    }

    static T? Read<T>(string text) where T : class
    {
        try
        {
            return JsonSerializer.Deserialize<T>(text);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>
    /// Contents of the version file: addresses of the server and the content packs, and the oldest supported version of
    /// the application.
    /// </summary>
    public sealed record Version
    {
        /// <summary>Folder on the server that contains the content packs. Part of their address.</summary>
        public string path { get; set; } = "";

        public string asset_version { get; set; } = "";

        /// <summary>Oldest version of the application that can still play.</summary>
        public string apk_version { get; set; } = "";

        public string server_url { get; set; } = "";

        // The following members are for a version of the application that the store is still reviewing.
        public string next_path { get; set; } = "";

        public string next_asset_version { get; set; } = "";

        public string next_apk_version { get; set; } = "";

        public string next_server_url { get; set; } = "";

        /// <summary>
        /// Returns the values that apply to a version of the application. The file can contain a second set of values,
        /// for the next version.
        /// </summary>
        public Version For(string application) => getVersion(application) != getVersion(next_apk_version) ? this
            : new() { path = next_path, asset_version = next_asset_version, apk_version = next_apk_version,
                server_url = next_server_url };
    }

    // New players don't have to wait before they can play. Missing packs are downloaded between their first match and
    // its result.
    /// <summary>
    /// The object that downloads content packs, while a new player plays without all of them. Otherwise null.
    /// </summary>
    public static StartFlowManager? Waiting => waiting.OrNull();

    /// <summary>Opens the lobby with the tutorial for a new player, before all content packs are downloaded.</summary>
    public void PlayFirst()
    {
        waiting = this;
        EndStart();
        Places.Close();
        Object.SetParent(Loop.Scenes.Persistent, keepPlace: false);
        GameEnd.AddSingleton(Object);
        GameMaster.Instance.SceneToUIFlowForTutorial();
    }

    /// <summary>
    /// Downloads the missing content packs after the tutorial's league match, then runs an action that shows the
    /// match's result. If the packs contain tables or texts, the game restarts when the player leaves the result.
    /// </summary>
    public void ConnectPatchAfterLeague(Action afterAction)
    {
        Component[] field = [.. Loop.View.Cameras, .. Loop.View.Stages, .. Loop.View.Figures];
        // Hides the battlefield, because the download page has a 3D scene at the same position.
        foreach (var part in field) part.Enabled = false;
        DownloadPacks(() =>
        {
            foreach (var part in field)
                if (part != null) part.Enabled = true;
            if (isNewWorld) RestartAfterResult.Prepare(Loop);
            Object.Destroy();
            afterAction();
        });
    }

    /// <summary>
    /// Downloads the missing content packs and opens the lobby. Used if the player has skipped the tutorial's match.
    /// </summary>
    public void OpenPatchPopup()
    {
        Loop.Scenes.Find("UI")!.Active = false;
        DownloadPacks(() =>
        {
            Object.Destroy();
            EnterLobby();
        });
    }

    internal static void ResetStatics() => waiting = null;
}
