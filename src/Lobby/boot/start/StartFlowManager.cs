using System.Globalization;
using System.Text.Json;
using Fablemarch.Game.Kesto;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>The road from the first picture to the gate: language, logo, title, the version file, and which pages of content are new.</summary>
public sealed partial class StartFlowManager : Screen
{
    const float LogoTime = 2.5f, TitleTime = 2.5f, Patience = 10;

    Coroutine? road;
    int spriteIndex;

    public Version patchVersion { get; private set; } = new();

    /// <summary>There are pages to fetch before the lobby.</summary>
    public bool IsNeedPatch { get; private set; }

    StartScreens Places => Object.Get<StartScreens>()!;

    LogInHandler Login => Object.Parent!.GetBelow<LogInHandler>(hiddenToo: true)!;

    /// <summary>2.10 is newer than 2.9, and what is missing counts as 0.</summary>
    public static int getVersion(string? version)
    {
        int[] parts = [.. (version ?? "").Split('.').Select(part => int.TryParse(part, CultureInfo.InvariantCulture, out int number) ? number : 0), 0, 0];
        return parts[0] * 1_000_000 + parts[1] * 1000 + parts[2];
    }

    public void clickLeft() => Browse(-1);

    public void clickRight() => Browse(1);

    /// <summary>Says what is wrong, and offers to begin anew from the version file or to leave.</summary>
    public void ShowPopupError(string text) => ShowPopupError(text, () => Take(ReadVersion()));

    void ShowPopupError(string text, Action again)
    {
        road?.Stop();
        if (Waiting == null) Login.Object.Active = false;
        var panel = Places.Enter("trouble").Part("popupError");
        panel.Part<Label>("Sheet/Text").Text = text;
        panel.Part<Button>("Sheet/Answers/No").Tapped = SceneUtil.Quit;
        panel.Part<Button>("Sheet/Answers/Yes").Tapped = again;
    }

    protected override void OnCreate()
    {
        Mathfx.SetXOR(); // Before there is anything to hide.
        Resources.SetAsssetManager();
        Lang.Instance.GetPatchMsg();
        ExceptionLogger.Instance.init();
        FirebaseAnalytics.Instance.Initialize(isThere: true);
        HttpAgent.LoginFailed = ShowPopupError;
        Interface.BackPressed += GoBack;
        Take(Begin());
    }

    protected override void OnDestroy()
    {
        if (Waiting == null) LeaveGate();
    }

    void LeaveGate()
    {
        HttpAgent.LoginFailed = null;
        Interface.BackPressed -= GoBack;
    }

    void Take(IEnumerator<Wait> road)
    {
        this.road?.Stop();
        this.road = Start(road);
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
            if (!settings.isLanguageChosen && settings.GuestID == "") yield return Wait.For(ChooseLanguage());
            if (Game.Net.Http.Login.otp == null) yield return Wait.For(ShowLogo()); // Who only comes back has seen it.
        }
        spriteIndex = settings.connectCount;
        ShowTitle();
        if (LogInHandler.Developer == "" && !settings.isAgreed) yield return Wait.Seconds(TitleTime); // Next come the promises.
        yield return Wait.For(ReadVersion());
    }

    IEnumerator<Wait> ChooseLanguage()
    {
        SoundManager.instance.StartBGMForPatch(); // It goes on behind the title.
        var popup = Places.Enter("language").GetBelow<SelectLangPopup>()!;
        yield return Wait.Until(() => popup.IsChosen);
    }

    IEnumerator<Wait> ShowLogo()
    {
        var logo = Places.Enter("logo");
        yield return Wait.Seconds(LogoTime);
        if (logo.GetBelow<TweenPlayer>() is { } player && player.Play("off")) yield return Wait.Until(() => player.Ended);
    }

    void ShowTitle()
    {
        Places.GoBack();
        var title = Places.Title;
        title.Part<Button>("mainPanel/Corners/clickLeft").Tapped = clickLeft;
        title.Part<Button>("mainPanel/Corners/clickRight").Tapped = clickRight;
        title.Part("mainPanel/SelectServerUI").Active = title.Part("mainPanel/Corners/GuestLoginText").Active = false;
        Browse(0);
        TellVersion("");
        SoundManager.instance.StartBGMForPatch();
    }

    void TellVersion(string content) => Places.Title.Part<Label>("mainPanel/Corners/VersionText").Text = Lang.FORMAT("PATCH_VERSION", $"{Application} {content}".TrimEnd());

    /// <summary>The application's own version.</summary>
    static string Application => typeof(StartFlowManager).Assembly.GetName().Version!.ToString(3);

    void Browse(int by)
    {
        var pictures = Places.Title.Part("bimgs").Children;
        spriteIndex = (spriteIndex + by + pictures.Count) % pictures.Count;
        for (int i = 0; i < pictures.Count; i++) pictures[i].Active = i == spriteIndex;
    }

    IEnumerator<Wait> ReadVersion()
    {
        Places.GoBack();
        var file = HttpTransport.Instance.Get($"{ContentManager.PATCH_URL}version.json?v={Loop.VisualDice.Next().ToString(CultureInfo.InvariantCulture)}", Patience);
        yield return Wait.Until(() => file.IsDone);
        if (file.Error != null || Read<Version>(file.Text) is not { } version || !ContentManager.TAKE_GAME_SERVER_URL(version.For(Application).server_url))
        {
            ShowPopupError(Lang.MSG("NetworkError"));
            yield break;
        }
        patchVersion = version.For(Application);
        if (!SettingManager.Instance.IsSettingData) New.Request();
        TellVersion(patchVersion.asset_version);
        if (getVersion(Application) < getVersion(patchVersion.apk_version))
        {
            ShowUpdate();
            yield break;
        }
        ContentManager.PATCH_URL_ASSETBUNDLE = $"{ContentManager.PATCH_URL}{patchVersion.path}/";
        yield return Wait.For(FindChanges());
    }

    /// <summary>This edition is too old to go on.</summary>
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

    /// <summary>To the gate.</summary>
    void NextScene()
    {
        PackRollback.Pass();
        Places.GoBack();
        Login.Object.Active = false; // It may have been there before the trouble.
        Login.Object.Active = true;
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

    /// <summary>The version file: where this edition plays, and from which one on that is possible.</summary>
    public sealed record Version
    {
        /// <summary>The folder of its packs.</summary>
        public string path { get; set; } = "";

        public string asset_version { get; set; } = "";

        /// <summary>The oldest application that may run.</summary>
        public string apk_version { get; set; } = "";

        public string server_url { get; set; } = "";

        // The same for an application that its store is still looking at.
        public string next_path { get; set; } = "";

        public string next_asset_version { get; set; } = "";

        public string next_apk_version { get; set; } = "";

        public string next_server_url { get; set; } = "";

        /// <summary>What holds for this application.</summary>
        public Version For(string application) => getVersion(application) != getVersion(next_apk_version) ? this
            : new() { path = next_path, asset_version = next_asset_version, apk_version = next_apk_version, server_url = next_server_url };
    }

    // Somebody new does not wait at the gate: what is still to come is fetched between his first match and its result.
    static StartFlowManager? waiting;

    /// <summary>While a first day has begun without some of its pages.</summary>
    public static StartFlowManager? Waiting => waiting.OrNull();

    /// <summary>Opens the lobby of the first day, beside which the green lies ready.</summary>
    public void PlayFirst()
    {
        waiting = this;
        LeaveGate();
        Places.Close();
        Object.SetParent(Loop.Scenes.Persistent, keepPlace: false);
        GameEnd.AddSingleton(Object);
        GameMaster.Instance.SceneToUIFlowForTutorial();
    }

    /// <summary>The match is won; its result comes with the last page.</summary>
    public void ConnectPatchAfterLeague(Action afterAction) => Fetch(() =>
    {
        Object.Destroy();
        afterAction();
    });

    /// <summary>The match was skipped: what follows needs all pages.</summary>
    public void OpenPatchPopup()
    {
        Loop.Scenes.Find("UI")!.Active = false;
        Fetch(() =>
        {
            Object.Destroy();
            EnterLobby();
        });
    }

    internal static void ResetStatics() => waiting = null;
}
