namespace Fablemarch.Game.Net.Http;

/// <summary>Ties the guest's account to the platform's.</summary>
public sealed class GuestToGoogle : AccountLinkRequest
{
    public static void Request(string token, Action<HttpHandler>? callback) => Ask<GuestToGoogle>(new { token }, callback);

    protected override void Remember(SettingManager.SettingData settings) => settings.googleId = Sent["token"];
}
