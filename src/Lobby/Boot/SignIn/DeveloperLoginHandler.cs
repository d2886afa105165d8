using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Signs in with a nickname alone. Only servers for development accept this.</summary>
public sealed class TestLoginHandler : ILoginHandler
{
    /// <summary>Signs in by a nickname alone.</summary>
    /// <param name="id">The nickname.</param>
    public void login(string id, Action<ErrorCode>? failCallback, bool IsAskLoginUI) => TestLogin.Request(id);

    public void logout() { }

    public void register(string nickname) => GuestRegister.Request(nickname);

    public void changeAccount([Owned] Action<string, string>? callback) { }
}
