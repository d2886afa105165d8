namespace Fablemarch.Game.Net.Http;

/// <summary>Connects the guest account to the platform's account.</summary>
public sealed class GuestToGoogle : AccountLinkRequest
{
    public static void Request(string token, Action<HttpHandler>? callback) => Ask<GuestToGoogle>(new { token }, callback);

    protected override void Remember(SettingManager.SettingData settings) => settings.googleId = Sent["token"];
}
