namespace Fablemarch.Lobby;

/// <summary>Interface of a sign-in method, such as the guest account or a platform account.</summary>
public interface ILoginHandler
{
    /// <summary>Signs in to an existing account.</summary>
    /// <param name="failCallback">Called with the error code if the player can't be signed in.</param>
    void login(string id, Action<ErrorCode>? failCallback, bool IsAskLoginUI);

    void logout();

    void register(string nickname);

    /// <summary>
    /// Links the guest account to an account of this sign-in method. The callback is only called if that account
    /// already belongs to another player.
    /// </summary>
    /// <param name="callback">Called if that account already has its own game data. Gets a description of this data,
    /// and the token.</param>
    void changeAccount([Owned] Action<string, string>? callback);
}
