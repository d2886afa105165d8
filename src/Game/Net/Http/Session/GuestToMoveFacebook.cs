namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request that leaves the guest account and continues with the game account that is already linked to the sign-in
/// platform.
/// </summary>
public sealed class GuestToMoveFacebook : AccountLinkRequest
{
    public static void Request(string access_token, Action<HttpHandler>? callback) =>
        Ask<GuestToMoveFacebook>(new { access_token }, callback);

    protected override void Remember(SettingManager.SettingData settings) =>
        (settings.facebookId, Login.otp) = (Sent["access_token"], null);
}
