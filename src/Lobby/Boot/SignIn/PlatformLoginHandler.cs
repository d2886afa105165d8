/*
 * Gets a token from the platform and hands it to the subclass, which does the rest of the sign-in.
 * The token stays in a static field shared by all subclasses, so that register can still use it
 * when login finds no account; login must therefore come first.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Base class of sign-in methods that use a token from the player's platform.</summary>
public abstract class PlatformLoginHandler : ILoginHandler
{
    static string token = "";

    public void login(string id, Action<ErrorCode>? failCallback, bool IsAskLoginUI) => PlatformService.SignIn(answer =>
    {
        // Null means no service and empty a cancelled sign-in. Both end as Cancelled, which takes
        // LogInHandler back to its choice of methods.
        if (answer == null)
            PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(ErrorCode.NoService), true,
                () => failCallback?.Invoke(ErrorCode.Cancelled));
        else if (answer == "") failCallback?.Invoke(ErrorCode.Cancelled);
        else Login(token = answer, failCallback);
    });

    public void logout() => token = "";

    public void register(string nickname) => Register(nickname, token);

    /// <summary>
    /// Uses the new answer without storing it in token. The callback runs only for ProofOfAnother.
    /// </summary>
    public void changeAccount([Owned] Action<string, string>? callback) => PlatformService.SignIn(answer =>
    {
        if (answer == null) PopupMessage.MSG_WARNING(null, Lang.ERROR_MSG(ErrorCode.NoService), true, null);
        else if (answer != "")
            Link(answer,
                reply => { if (reply.E == ErrorCode.ProofOfAnother) callback?.Invoke(reply.D ?? "", answer); });
    });

    protected abstract void Login(string token, Action<ErrorCode>? failed);

    protected abstract void Register(string nickname, string token);

    protected abstract void Link(string token, Action<HttpHandler> callback);

    internal static void Register() => GameEnd.LoggedOut += () => token = "";

    internal static void ResetStatics() => token = "";
}
