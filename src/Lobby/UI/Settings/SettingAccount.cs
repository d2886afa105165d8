using System.Text.Json;
using Fablemarch.Game.Net;
using Fablemarch.Game.Net.Http;
using static Fablemarch.Lobby.LogInHandler;

namespace Fablemarch.Lobby;

/// <summary>
/// Account page of the settings: a guest can link his account to a login service, others can log out, and everybody can
/// reset the account.
/// </summary>
public sealed class SettingAccount : Component
{
    // Seconds for which taps are ignored after the player has confirmed the reset of his account.
    const float IgnoreTapsSeconds = 2;

    /// <summary>
    /// Login service that already belongs to another account, and the token for it; null if there is none.
    /// </summary>
    (LOGIN_TYPE Type, string Token)? changeData;

    public required SceneObject Account { get; set; }
    public required Label AccountText { get; set; }
    public required Label Provider { get; set; }
    public required SceneObject Gatekeeper { get; set; }
    public required SceneObject LinkPanel { get; set; }
    public required SceneObject LogoutPanel { get; set; }
    public required Button Reset { get; set; }
    public required SceneObject MovePanel { get; set; }

    static SettingManager.SettingData Settings => SettingManager.Instance.settingData;

    protected override void OnCreate()
    {
        foreach (var type in (ReadOnlySpan<LOGIN_TYPE>)[LOGIN_TYPE.GOOGLE, LOGIN_TYPE.FACEBOOK])
        {
            var chosen = type;
            LinkPanel.Get<Button>(type.ToString())!.Tapped = () =>
                GetHandler(chosen)
                    .changeAccount(WhileAlive((string summary, string token) => AskToMove(chosen, summary, token)));
        }
        LogoutPanel.Part<Button>("Logout").Tapped = () => LogOut(isGivenUp: false);
        Reset.Tapped = AskToReset;
        MovePanel.Part<Button>("Ok").Tapped = ClickMove;
        MovePanel.Part<Button>("Cancel").Tapped = Cancel;
    }

    protected override void OnShow()
    {
        var type = KnownBy;
        AccountText.ShowVerbatim(UserData.Instance.Nickname ?? "");
        Provider.Key = $"LOGIN_TYPE_{type}";
        LinkPanel.Active = type == LOGIN_TYPE.GUEST && PlatformService.IsThere;
        LogoutPanel.Active = type is LOGIN_TYPE.GOOGLE or LOGIN_TYPE.FACEBOOK;
        Gatekeeper.Active = !LinkPanel.Active && !LogoutPanel.Active;
        ShowMove(false);
    }

    /// <summary>
    /// Cancels an open question about a change of the account, so that the player keeps his current one.
    /// </summary>
    protected override void OnHide() => Cancel();

    void ShowMove(bool isMoving) => (MovePanel.Active, Account.Active) = (isMoving, !isMoving);

    /// <summary>Shows the account to which the player can switch.</summary>
    /// <param name="summary"><see cref="AccountData"/> of the other account, as JSON from the server.</param>
    void AskToMove(LOGIN_TYPE type, string summary, string token)
    {
        var other = JsonSerializer.Deserialize<AccountData>(summary)!;
        changeData = (type, token);
        Show("Other", other.nickname, TimeUtil.ConverterServerTimeToDateTimeUTC(other.last_login), other.exp);
        Show("Mine", UserData.Instance.Nickname ?? "", Clock.Utc, UserData.Instance.Exp);
        ShowMove(true);
    }

    void Show(string card, string nickname, DateTime lastLogin, int exp)
    {
        MovePanel.Part<Label>($"{card}/Nickname").ShowVerbatim(nickname);
        MovePanel.Part<Label>($"{card}/LastLogin").Text = lastLogin.ToLocalTime().ToString("d", Lang.Notation);
        MovePanel.Part<Label>($"{card}/Sync").Text = $"{UserData.Instance.GetSyncRate(exp)}{Lang.PERCENT}";
    }

    void ClickMove()
    {
        if (changeData is not var (type, token)) return;
        PopupMessage.QUESTION(null, "", Lang.Format("ACCOUNT_CHANGE_QUESTION", Lang.MSG($"LOGIN_TYPE_{type}")), "",
            true, () =>
        {
            if (type == LOGIN_TYPE.GOOGLE) GuestToMoveGoogle.Request(token, WhileAlive<HttpHandler>(Moved));
            else GuestToMoveFacebook.Request(token, WhileAlive<HttpHandler>(Moved));
        }, null);
        void Moved(HttpHandler reply)
        {
            if (!reply.IsSucceed()) GetHandler(type).logout();
        }
    }

    void Cancel()
    {
        if (changeData is var (type, _)) GetHandler(type).logout();
        changeData = null;
        ShowMove(false);
    }

    static void LogOut(bool isGivenUp)
    {
        if (isGivenUp) Settings.GiveUpAccount();
        else Settings.accounts[ServerIdentity.Server] = new();
        Settings.gamecenterId = Settings.token = Settings.ExpirationTime = "";
        SettingManager.Instance.SaveSetting();
        Login.otp = null;
        GameEnd.DestorySingletonAndGameStart(true);
    }

    static void AskToReset() =>
        PopupMessage.QUESTION(null, Lang.MSG("Reset"),
            Lang.Format("ACCOUNT_RESET_QUESTION", Lang.MSG($"LOGIN_TYPE_{KnownBy}")), "", true,
            () =>
                PopupMessage.MSG_INPUT(null, Lang.MSG("Reset"), Lang.MSG("ACCOUNT_RESET_QUESTION2"), "", true, DoReset),
                null);

    /// <summary>
    /// Resets the account if the player has typed exactly the word that was asked for. He must not be in a clan.
    /// </summary>
    static void DoReset(string typed)
    {
        if (typed != Lang.MSG("Reset"))
            PopupMessage.MSG_WARNING(null, Lang.MSG("ACCOUNT_RESET_INPUT_FAIL"), true, null);
        else if (ClanData.Instance.state != ClanData.State.None)
            PopupMessage.MSG_WARNING(null, Lang.MSG("ACCOUNT_RESET_FAIL"), true, null);
        else
        {
            IgnoreClicks.ON(IgnoreTapsSeconds);
            InitAccount.Request(
                Loop.Current.Scenes.Current.WhileAlive(
                    (InitAccount reply) => { if (reply.IsSucceed()) LogOut(isGivenUp: true); }));
        }
    }

    /// <summary>Account that already belongs to a login service.</summary>
    sealed record AccountData(string last_login, string nickname, int exp);
}
