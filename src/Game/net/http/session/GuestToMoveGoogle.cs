namespace Fablemarch.Game.Net.Http;

/// <summary>Replaces the guest account by the one that belongs to the platform's account.</summary>
public sealed class GuestToMoveGoogle : AccountLinkRequest
{
    public static void Request(string token, Action<HttpHandler>? callback) => Ask<GuestToMoveGoogle>(new { token }, callback);

    protected override void Remember(SettingManager.SettingData settings) => (settings.googleId, Login.otp) = (Sent["token"], null);
}
