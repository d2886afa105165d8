/*
 * Asks PlatformService for the player's token and passes it to the subclass's server request.
 * login keeps the token in a static field, since HANDLER makes a new object on each call and
 * register needs the token later. logout and GameEnd.LoggedOut empty it.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Signs in by what a platform says of the player.</summary>
public abstract class PlatformLoginHandler : ILoginHandler
{
    /// <summary>What whoever waits for an error is told when the player has changed his mind.</summary>
    public const string UserCancel = "USER_CANCEL";

    const int SignInFailed = 1008;

    static string token = "";

    public void login(string id, Action<string>? failCallback, bool IsAskLoginUI) => PlatformService.SignIn(said =>
    {
        // Null means failure, so UserCancel waits for the warning's callback; an empty token means
        // a change of mind and reports at once.
        if (said == null) PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(SignInFailed), true, () => failCallback?.Invoke(UserCancel));
        else if (said == "") failCallback?.Invoke(UserCancel);
        else Login(token = said, failCallback);
    });

    public void logout() => token = "";

    public void register(string nickname) => Register(nickname, token);

    public void changeAccount(Action<string, string>? callback) => PlatformService.SignIn(said =>
    {
        // The token goes to the callback only on BelongsToAnother, and the static field keeps its
        // old value.
        if (said == null) PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(SignInFailed), true, null);
        else if (said != "") Link(said, reply => { if (reply.E == AccountLinkRequest.BelongsToAnother) callback?.Invoke(reply.D ?? "", said); });
    });

    protected abstract void Login(string token, Action<string>? failed);

    protected abstract void Register(string nickname, string token);

    protected abstract void Link(string token, Action<HttpHandler> told);

    internal static void Register() => GameEnd.LoggedOut += () => token = "";
}
