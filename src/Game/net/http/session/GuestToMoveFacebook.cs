namespace Fablemarch.Game.Net.Http;

/// <summary>Replaces the guest account by the one that belongs to the platform's account.</summary>
public sealed class GuestToMoveFacebook : AccountLinkRequest
{
    public static void Request(string access_token, Action<HttpHandler>? callback) => Ask<GuestToMoveFacebook>(new { access_token }, callback);

    protected override void Remember(SettingManager.SettingData settings) => (settings.facebookId, Login.otp) = (Sent["access_token"], null);
}
