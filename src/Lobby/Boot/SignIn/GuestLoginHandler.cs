/*
 * Signs in with the GuestID from the saved settings and ignores the passed id, while logout and
 * changeAccount do nothing, so the latter's callback is never called.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Signs in with the guest account of this device.</summary>
public sealed class GuestLoginHandler : ILoginHandler
{
    public void login(string id, Action<ErrorCode>? failCallback, bool IsAskLoginUI) =>
        GuestLogin.Request(SettingManager.Instance.settingData.GuestID, failCallback);

    public void logout() { }

    public void register(string nickname) => GuestRegister.Request(nickname);

    public void changeAccount([Owned] Action<string, string>? callback) { }
}
