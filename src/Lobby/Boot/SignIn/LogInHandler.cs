using Fablemarch.Game.Kesto;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Controls the sign-in: the player accepts the terms of use, chooses a sign-in method, and taps the title screen.
/// </summary>
public sealed partial class LogInHandler : Screen
{
    ILoginHandler? loginHandler;
    bool IsAskLoginUI, IsLoginConnect;

    /// <summary>
    /// Remaining seconds of the spoken greeting after the tap on the title screen. The lobby opens when it has ended.
    /// </summary>
    float loginDelay;

    /// <summary>Nickname with which a developer signs in at once. Empty for players.</summary>
    public static string Developer { get; private set; } = "";

    public LOGIN_TYPE login_type { get; private set; }

    StartFlowManager StartFlow => Object.Parent!.GetBelow<StartFlowManager>()!;

    StartScreens Places => StartFlow.Object.Get<StartScreens>()!;

    static SettingManager.SettingData Settings => SettingManager.Instance.settingData;

    /// <summary>Whether sign-in methods other than the guest account are available.</summary>
    static bool HasServices => PlatformService.IsThere;

    /// <summary>Reads the option <c>--set as=NAME</c>, with which a developer signs in as NAME.</summary>
    public static void ReadOptions(Settings settings) => ReadDeveloperName(settings);

    // Releases for players don't contain this way to sign in.
    static partial void ReadDeveloperName(Settings settings);

    static partial void SignInDeveloper();

    /// <summary>Signs in with the name in <see cref="Developer"/>. Returns false if it is empty.</summary>
    public static bool EnterByName()
    {
        if (Developer == "") return false;
        SignInDeveloper();
        return true;
    }

    protected override void OnShow() => Try(ExchangeKeys);

    /// <summary>
    /// Runs a step of the sign-in. If it fails, shows an error from which the player can start again. Otherwise he
    /// would be stuck on the title screen.
    /// </summary>
    void Try(Action step)
    {
        try
        {
            step();
        }
        catch (Exception fault)
        {
            Loop.Log.Fault(fault, this);
            StartFlow.ShowPopupError(Lang.MSG("NetworkError"));
        }
    }

    void ExchangeKeys()
    {
        ContentManager.SET_LANGUAGE((Lang.Language)Settings.local);
        ContentManager.SET_SERVER_URL("GAME1");
        (TestLogin.succeedCallback, TestLogin.failCallback) = (LogInit, DoLoginNoOtp);
        IsAskLoginUI = false;
        IsLoginConnect = false;
        hasTriedEarlierAccount = false;
        loginHandler = null;
        UIDataManager.Instance.Init();
        if (!PackRollback.IsFine) return; // The game restarts without its content packs.
        if (!UIDataManager.Instance.CheckInitSuccess())
        {
            StartFlow.ShowPopupError(Lang.MSG("GATE_TABLES"));
            return;
        }
        string version = Developer != "" ? ReqKey.DeveloperVersion : StartFlow.patchVersion.asset_version;
        ReqKey.Request(version, WhileAlive((ReqKey reply) =>
        {
            if (reply.IsSucceed()) StartFlow.AfterLogo(Begin);
        }));
    }

    protected override void OnFrame() => loginDelay = MathF.Max(0, loginDelay - Clock.Delta);

    /// <summary>Starts the sign-in, or asks for what is missing.</summary>
    void Begin()
    {
        if (EnterByName()) return;
        login_type = KnownBy;
        if (!Settings.IsAgreed && login_type == LOGIN_TYPE.NONE) AskForConsent();
        else if (login_type == LOGIN_TYPE.NONE) ChooseWay();
        else if (Login.otp is { } otp) Login.Request(otp);
        else if (login_type == LOGIN_TYPE.GUEST && Settings.Account.HasRefusedEarlier && EarlierGuestId != "")
            AskForEarlierAccount(DoLoginNoOtp);
        else DoLoginNoOtp();
    }

    /// <summary>
    /// Sign-in method of the stored account, or NONE. A platform account is preferred to the guest account.
    /// </summary>
    public static LOGIN_TYPE KnownBy
    {
        get
        {
            if (Settings.facebookId != "") return LOGIN_TYPE.FACEBOOK;
            if (Settings.googleId != "") return LOGIN_TYPE.GOOGLE;
            return Settings.GuestID != "" ? LOGIN_TYPE.GUEST : LOGIN_TYPE.NONE;
        }
    }

    public static ILoginHandler GetHandler(LOGIN_TYPE type) => type switch
    {
        LOGIN_TYPE.GOOGLE => new IOSGoogleLoginHandler(),
        LOGIN_TYPE.FACEBOOK => new FacebookLoginHandler(),
        _ => new GuestLoginHandler(),
    };

    void DoLoginNoOtp()
    {
        Login.otp = null;
        TestLogin.succeedCallback = LogInit;
        showTouchPanel();
    }

    void showTouchPanel()
    {
        Places.GoBack();
        var panel = Places.Title.Part("mainPanel/SelectServerUI");
        panel.Get<Button>()!.Tapped = HideSelectServerUI;
        panel.Active = true;
        Places.Title.Part("mainPanel/Corners/GuestLoginText").Active = login_type == LOGIN_TYPE.GUEST;
        ShowStatus("PATCH_TOUCH_SCREEN");
        IsLoginConnect = false;
        ServerList.Request(WhileAlive((ServerList reply) =>
        {
            if (reply.IsSucceed() && !SelectServer.IsSettled(reply.list)) ChooseServer(reply.list);
        }));
    }

    void ShowStatus(string key) => Places.Title.Part<Label>("mainPanel/SelectServerUI/LoginingText").Key = key;

    /// <summary>Starts the sign-in when the player taps the title screen. Despite its name, it hides nothing.</summary>
    public void HideSelectServerUI()
    {
        if (IsLoginConnect) return;
        IsLoginConnect = true;
        Try(LoginConnect);
        PlayLoginTouchSound();
    }

    void LoginConnect()
    {
        ShowStatus("PATCH_LOGIN_INFO");
        loginHandler = GetHandler(login_type);
        loginHandler.login("", SetCreateIdState, IsAskLoginUI);
    }

    /// <summary>Plays the spoken greeting of a random hero after the tap on the title screen.</summary>
    void PlayLoginTouchSound()
    {
        string[] heroes = ["joan", "redhood", "nightingale"];
        if (SoundManager.instance.GetSound($"come_{Loop.VisualDice.Pick(heroes)}", "ComeSound/") is not { } clip)
            return;
        loginDelay = Loop.Sounds.LengthOf(clip);
        SoundManager.instance.PlayLoginTouchSound(clip);
    }

    /// <summary>
    /// Handles the result of a sign-in attempt: continues, asks for a name, or shows an error message.
    /// </summary>
    void SetCreateIdState(ErrorCode code)
    {
        switch (code)
        {
            case ErrorCode.NobodyFound or ErrorCode.NoAccount when login_type == LOGIN_TYPE.GUEST: FindAccount(); break;
            case ErrorCode.NobodyFound or ErrorCode.NoAccount: AskName(); break;
            case ErrorCode.None: showTouchPanel(); break;
            case ErrorCode.Cancelled: GotoJoinSelect(); break;
            case ErrorCode.AccountsUnavailable:
                PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(code), true, SceneUtil.Quit);
                break;
            // The next tap tries again.
            default: PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(code), true, showTouchPanel); break;
        }
    }

    void LogInit() => Start(EnterLobby());

    IEnumerator<Wait> EnterLobby()
    {
        yield return Wait.Frame; // The handler of the reply is still reading the account's files.
        if (loginDelay > 0) yield return Wait.Seconds(loginDelay);
        Try(EnterGame);
    }

    void EnterGame()
    {
        if (StartFlow.IsNeedPatch && TutorialManager.getActiveTutorialID() is > 0 and var due
            && due < TutorialScript.LEAGUE_TUTORIAL_ID)
        {
            StartFlow.PlayFirst();
        }
        else if (StartFlow.IsNeedPatch) StartFlow.StartPatchWithoutTutorial();
        else GameMaster.Instance.SceneToUIFlow(View.main);
    }

    public enum LOGIN_TYPE
    {
        NONE = 0,
        GOOGLE = 1,
        FACEBOOK = 2,
        GUEST = 3,
        GAMECENTER = 4,
    }
}
