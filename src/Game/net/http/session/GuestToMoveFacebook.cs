namespace Fablemarch.Game.Net.Http;

/// <summary>Leaves the guest's account for the one that the platform knows.</summary>
public sealed class GuestToMoveFacebook : AccountLinkRequest
{
    public static void Request(string access_token, Action<HttpHandler>? callback) => Ask<GuestToMoveFacebook>(new { access_token }, callback);

    protected override void Remember(SettingManager.SettingData settings) => (settings.facebookId, Login.otp) = (Sent["access_token"], null);
}
