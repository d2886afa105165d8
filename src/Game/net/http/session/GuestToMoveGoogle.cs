namespace Fablemarch.Game.Net.Http;

/// <summary>Leaves the guest's account for the one that the platform knows.</summary>
public sealed class GuestToMoveGoogle : AccountLinkRequest
{
    public static void Request(string token, Action<HttpHandler>? callback) => Ask<GuestToMoveGoogle>(new { token }, callback);

    protected override void Remember(SettingManager.SettingData settings) => (settings.googleId, Login.otp) = (Sent["token"], null);
}
