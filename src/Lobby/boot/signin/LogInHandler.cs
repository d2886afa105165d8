using Fablemarch.Game.Kesto;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>The gate itself: promises, a way to be known again, a touch or a name, and in.</summary>
public sealed partial class LogInHandler : Screen
{
    ILoginHandler? loginHandler;
    bool IsAskLoginUI, IsLoginConnect;

    /// <summary>Seconds that are left of what was said at the touch.</summary>
    float loginDelay;

    /// <summary>The name by which whoever builds the game comes in at once; none for a player.</summary>
    public static string Developer { get; private set; } = "";

    public LOGIN_TYPE login_type { get; private set; }

    StartFlowManager Road => Object.Parent!.GetBelow<StartFlowManager>()!;

    StartScreens Places => Road.Object.Get<StartScreens>()!;

    static SettingManager.SettingData Settings => SettingManager.Instance.settingData;

    /// <summary>Without a service there is only one way, and nobody is asked to choose.</summary>
    static bool HasServices => PlatformService.IsThere;

    /// <summary>Takes what this run was told: <c>--set as=NAME</c></summary>
    public static void ReadOptions(Settings settings) => HearName(settings);

    // A release for players knows no such way.
    static partial void HearName(Settings settings);

    static partial void EnterNamed();

    /// <summary>False for whoever has not named himself.</summary>
    public static bool EnterByName()
    {
        if (Developer == "") return false;
        EnterNamed();
        return true;
    }

    protected override void OnShow() => Try(ExchangeKeys);

    /// <summary>Takes a step on the way in. Where it fails, the player can begin anew: the title alone would stand there for ever.</summary>
    void Try(Action step)
    {
        try
        {
            step();
        }
        catch (Exception fault)
        {
            Loop.Log.Fault(fault, this);
            Road.ShowPopupError(Lang.MSG("NetworkError"));
        }
    }

    void ExchangeKeys()
    {
        ContentManager.SET_LANGUAGE((Lang.Language)Settings.local);
        ContentManager.SET_SERVER_URL("GAME1");
        (TestLogin.succeedCallback, TestLogin.failCallback) = (LogInit, DoLoginNoOtp);
        (IsAskLoginUI, IsLoginConnect, loginHandler) = (false, false, null);
        UIDataManager.Instance.Init();
        if (!UIDataManager.Instance.CheckInitSuccess())
        {
            Road.ShowPopupError(Lang.MSG("GATE_TABLES"));
            return;
        }
        login_type = KNOWN_BY;
        ReqKey.Request(Developer != "" ? "99.99.99" : Road.patchVersion.asset_version, WhileAlive((ReqKey reply) =>
        {
            if (reply.IsSucceed()) Begin();
        }));
    }

    protected override void OnFrame() => loginDelay = MathF.Max(0, loginDelay - Clock.Delta);

    void Begin()
    {
        if (EnterByName()) return;
        if (!Settings.isAgreed && login_type == LOGIN_TYPE.NONE) AskPromises();
        else if (login_type == LOGIN_TYPE.NONE) ChooseWay();
        else if (Login.otp is { } otp) Login.Request(otp);
        else DoLoginNoOtp();
    }

    /// <summary>Of several the one that the player chose last is the safest: a platform before this device.</summary>
    public static LOGIN_TYPE KNOWN_BY =>
        Settings.facebookId != ""
            ? LOGIN_TYPE.FACEBOOK
            : Settings.googleId != "" ? LOGIN_TYPE.GOOGLE : Settings.GuestID != "" ? LOGIN_TYPE.GUEST : LOGIN_TYPE.NONE;

    public static ILoginHandler HANDLER(LOGIN_TYPE type) => type switch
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
        Tell("PATCH_TOUCH_SCREEN");
        IsLoginConnect = false;
        ServerList.Request(WhileAlive((ServerList reply) =>
        {
            if (reply.IsSucceed() && !SelectServer.IsSettled(reply.list)) ChooseServer(reply.list);
        }));
    }

    void Tell(string key) => Places.Title.Part<Label>("mainPanel/SelectServerUI/LoginingText").Key = key;

    /// <summary>The title was touched.</summary>
    public void HideSelectServerUI()
    {
        if (IsLoginConnect) return;
        IsLoginConnect = true;
        Try(LoginConnect);
        PlayLoginTouchSound();
    }

    void LoginConnect()
    {
        Tell("PATCH_LOGIN_INFO");
        loginHandler = HANDLER(login_type);
        loginHandler.login("", SetCreateIdState, IsAskLoginUI);
    }

    /// <summary>Whoever waits in the title says hello.</summary>
    void PlayLoginTouchSound()
    {
        string[] heroes = ["joan", "redhood", "nightingale"];
        if (SoundManager.instance.GetSound($"come_{Loop.VisualDice.Pick(heroes)}", "ComeSound/") is not { } clip) return;
        loginDelay = Loop.Sounds.LengthOf(clip);
        SoundManager.instance.PlayLoginTouchSound(clip);
    }

    /// <summary>Why nobody came in, by the server's code.</summary>
    void SetCreateIdState(ErrorCode code)
    {
        switch (code)
        {
            case ErrorCode.NobodyFound or ErrorCode.NoAccount: AskName(); break;
            case ErrorCode.None: showTouchPanel(); break;
            case ErrorCode.Cancelled: GotoJoinSelect(); break;
            case ErrorCode.AccountsUnavailable: PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(code), true, SceneUtil.Quit); break;
            default: PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(code), true, showTouchPanel); break; // Whatever it is, the next touch tries again.
        }
    }

    void LogInit() => Start(EnterLobby());

    IEnumerator<Wait> EnterLobby()
    {
        yield return Wait.Frame; // The reply's handler still reads the account's own files.
        if (loginDelay > 0) yield return Wait.Seconds(loginDelay);
        Try(GoOn);
    }

    void GoOn()
    {
        if (Road.IsNeedPatch && TutorialManager.getActiveTutorialID() is > 0 and var due && due < TutorialScript.LEAGUE_TUTORIAL_ID) Road.PlayFirst();
        else if (Road.IsNeedPatch) Road.StartPatchWithoutTutorial();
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
