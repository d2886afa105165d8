namespace Fablemarch.Lobby;

/// <summary>One way to sign in.</summary>
public interface ILoginHandler
{
    /// <param name="failCallback">Gets the code of what went wrong.</param>
    void login(string id, Action<ErrorCode>? failCallback, bool IsAskLoginUI);

    void logout();

    void register(string nickname);

    /// <summary>Ties the guest account to this provider's account.</summary>
    /// <param name="callback">Gets that account's own game data and the token, when it has some already.</param>
    void changeAccount([Owned] Action<string, string>? callback);
}
