namespace Fablemarch.Game.Net.Http;

/// <summary>Request that links the player's guest account to his account of the sign-in platform.</summary>
public sealed class GuestToFacebook : AccountLinkRequest
{
    public static void Request(string access_token, Action<HttpHandler>? callback) =>
        Ask<GuestToFacebook>(new { access_token }, callback);

    protected override void Remember(SettingManager.SettingData settings) => settings.facebookId = Sent["access_token"];
}
