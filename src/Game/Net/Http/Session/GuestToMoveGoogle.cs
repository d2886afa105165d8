namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Request that leaves the guest account and continues with the game account that is already linked to the sign-in
/// platform.
/// </summary>
public sealed class GuestToMoveGoogle : AccountLinkRequest
{
    public static void Request(string token, Action<HttpHandler>? callback) =>
        Ask<GuestToMoveGoogle>(new { token }, callback);

    protected override void Remember(SettingManager.SettingData settings) =>
        (settings.googleId, Login.otp) = (Sent["token"], null);
}
