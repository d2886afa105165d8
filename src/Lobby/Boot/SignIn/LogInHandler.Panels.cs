using Fablemarch.Game.Kesto;
using Fablemarch.Game.Net;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

// The questions before the sign-in: terms of use, server, way to sign in, and name.
public sealed partial class LogInHandler
{
    const float AskAgainAfter = 5; // Least seconds for which a tapped button stays disabled.

    SceneObject? firstUserCheck;

    /// <summary>
    /// Whether <see cref="TryEarlierAccount"/> has offered an account. If the server didn't know it, the player begins
    /// anew.
    /// </summary>
    bool hasTriedEarlierAccount;

    /// <summary>
    /// Secret ID of an account that the player had before the server moved to another address, or before the game
    /// stored an account for each server. Empty if there is none.
    /// </summary>
    static string EarlierGuestId
    {
        get
        {
            if (Settings.AccountAtOtherAddress is { } account) return account.GuestId;
            return Settings.Account.IsGivenUp ? "" : Settings.UnassignedGuestId;
        }
    }

    void AskForConsent()
    {
        var panel = firstUserCheck = Places.Enter("promises").Part("FirstUserCheck");
        Toggle use = panel.Part<Toggle>("Sheet/ToggleUse/Toggle"), info = panel.Part<Toggle>("Sheet/ToggleInfo/Toggle");
        var agree = panel.Part<Button>("Sheet/Agree");
        use.On = false;
        info.On = false;
        agree.Usable = false;
        use.Changed = info.Changed = _ => agree.Usable = use.On && info.On;
        agree.Tapped = AgreeToNext;
        agree.Refused = ClickNoAgreePopup;
        panel.Part<Button>("Sheet/ToggleUse/Read").Tapped = ClickTermsOfUse;
        panel.Part<Button>("Sheet/ToggleInfo/Read").Tapped = ClickInfoAgree;
        panel.Part<Button>("Back").Tapped = GameEnd.Show;
    }

    public void AgreeToNext()
    {
        Settings.IsAgreed = true;
        SettingManager.Instance.SaveSetting();
        ChooseWay();
    }

    /// <summary>Shows the available sign-in methods. If there is only the guest account, uses it.</summary>
    void ChooseWay()
    {
        if (HasServices) GotoJoinSelect();
        else ConnectGuest();
    }

    public void ClickTermsOfUse() => TermsOfUse.OPEN(null, isTermsOfUse: true);

    public void ClickInfoAgree() => TermsOfUse.OPEN(null, isTermsOfUse: false);

    /// <summary>
    /// Shows a message that the player must accept both the terms of use and the consent to data use.
    /// </summary>
    public void ClickNoAgreePopup()
    {
        firstUserCheck!.Part("Ask").Active = false;
        firstUserCheck!.Part("NotAgreePopup").Active = true;
    }

    void ChooseServer(ServerList.Server[] servers)
    {
        var panel = Places.Enter("servers").GetBelow<SelectServer>()!;
        panel.setServerList(servers);
        panel.Chosen = showTouchPanel;
    }

    /// <summary>Cancels the current sign-in and shows the list of sign-in methods.</summary>
    void GotoJoinSelect()
    {
        loginHandler?.logout();
        loginHandler = null;
        login_type = LOGIN_TYPE.NONE;
        IsLoginConnect = false;
        var panel = Places.Enter("signin").Part("JoinSelect");
        SetUpChoice(panel, "ClickGuest", true, ConnectGuest);
        SetUpChoice(panel, "iOSGoogleButton", HasServices, () => Connect(LOGIN_TYPE.GOOGLE));
        SetUpChoice(panel, "ClickFaceBook", HasServices, () => Connect(LOGIN_TYPE.FACEBOOK));
        panel.Part<Button>("Back").Tapped = GameEnd.Show;
    }

    static void SetUpChoice(SceneObject panel, string name, bool isThere, Action take)
    {
        var button = panel.Get<Button>("Sheet/Ways/" + name)!;
        button.Object.Active = isThere;
        button.Tapped = take;
    }

    void Connect(LOGIN_TYPE type)
    {
        (login_type, IsAskLoginUI) = (type, true);
        showTouchPanel();
    }

    /// <summary>
    /// Signs in with this device's guest account. If none exists, asks the player for a name to create one.
    /// </summary>
    void ConnectGuest()
    {
        if (Settings.GuestID != "") Connect(LOGIN_TYPE.GUEST);
        // The player has deleted his account to begin anew, so the server isn't asked for an account of this device.
        else if (Settings.Account.IsGivenUp) TryEarlierAccount();
        else FindAccount();
    }

    /// <summary>Asks the server for this device's guest account.</summary>
    void FindAccount() => Try(() => CheckAccount.Request(WhileAlive<CheckAccount>(TakeAccount)));

    void BeginAnew()
    {
        loginHandler = new GuestLoginHandler();
        AskAboutGuest(AskName);
    }

    /// <summary>
    /// Continues with the account that the server knows for this device. If the server refuses, the player has got a
    /// message from which he can start again.
    /// </summary>
    void TakeAccount(CheckAccount reply)
    {
        if (reply.IsSucceed())
        {
            Settings.GuestID = reply.id!;
            SettingManager.Instance.SaveSetting();
            AskAboutGuest(() => Connect(LOGIN_TYPE.GUEST));
        }
        else if (reply.E == ErrorCode.NoAccount) TryEarlierAccount();
    }

    /// <summary>
    /// Continues with the account in <see cref="EarlierGuestId"/> if the player agrees, or begins anew.
    /// </summary>
    void TryEarlierAccount()
    {
        bool isDeleted = ServerIdentity.IsOwn && Settings.Account.IsGivenUp;
        if (hasTriedEarlierAccount || isDeleted || EarlierGuestId == "")
        {
            Settings.GuestID = "";
            BeginAnew();
        }
        else if (ServerIdentity.IsOwn)
        {
            hasTriedEarlierAccount = true;
            TakeEarlierAccount();
        }
        else
            AskForEarlierAccount(() =>
            {
                Settings.Account.HasRefusedEarlier = true;
                BeginAnew();
            });
    }

    /// <summary>
    /// Asks whether the server may have the account in <see cref="EarlierGuestId"/>. Its secret ID is sent only if the
    /// player agrees, because it may belong to another server.
    /// </summary>
    void AskForEarlierAccount(Action no)
    {
        hasTriedEarlierAccount = true;
        string question = Settings.AccountAtOtherAddress is { Nickname: { Length: > 0 } name }
            ? Lang.Format("SERVER_MOVED", name)
            : Lang.MSG("SERVER_PLAYED_BEFORE");
        PopupMessage.QUESTION(null, "", question, "", true, TakeEarlierAccount, no);
    }

    void TakeEarlierAccount()
    {
        Settings.GuestID = EarlierGuestId;
        Settings.Account.HasRefusedEarlier = false;
        Connect(LOGIN_TYPE.GUEST);
    }

    /// <summary>Asks whether the player really wants a guest account, if other sign-in methods are available.</summary>
    void AskAboutGuest(Action yes)
    {
        if (HasServices) PopupMessage.QUESTION(null, "", Lang.MSG("GuestLoginPopup"), "", true, yes, GotoJoinSelect);
        else yes();
    }

    void AskName()
    {
        loginHandler ??= new GuestLoginHandler();
        var panel = Places.Enter("name").Part("CreateIdSet");
        var field = panel.Part<TextInput>("Sheet/Tag/inputCreateId");
        field.Text = "";
        var (button, error) = (panel.Part<Button>("Sheet/CreateIdBtn"), panel.Part("Sheet/Tag/CreateError"));
        button.Tapped = () =>
        {
            DoCreateID(field.Text, button, error);
            if (error.Active) Interface.Get(Loop).Focus = field;
        };
        field.Changed = text => error.Active &= !IsName(text);
        field.Entered = button.Tap;
        Interface.Get(Loop).Focus = field; // The player can type at once.
        panel.Part<Button>("Back").Tapped = HasServices ? GotoJoinSelect : GameEnd.Show;
    }

    /// <summary>Whether a name has at least two characters and no spaces. The server checks the rest.</summary>
    static bool IsName(string text) => text.Length >= 2 && !text.Any(char.IsWhiteSpace);

    void DoCreateID(string nickname, Button button, SceneObject error)
    {
        error.Active = !IsName(nickname);
        if (error.Active || !WritableText.Check(nickname)) return;
        Try(() => loginHandler!.register(nickname));
        button.Start(BlockUntilAnswered(button));
    }

    /// <summary>Lets the player create only one account, however long the server takes.</summary>
    static IEnumerator<Wait> BlockUntilAnswered(Button button)
    {
        button.Usable = false;
        yield return Wait.Seconds(AskAgainAfter);
        yield return Wait.Until(static () => Loop.Current.Scenes.Get<HttpAgent>() == null);
        button.Usable = true;
    }
}
