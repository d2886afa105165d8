namespace Fablemarch.Game.Net.Http;

/// <summary>Request that links the player's guest account to his account of the sign-in platform.</summary>
public sealed class GuestToGoogle : AccountLinkRequest
{
    public static void Request(string token, Action<HttpHandler>? callback) =>
        Ask<GuestToGoogle>(new { token }, callback);

    protected override void Remember(SettingManager.SettingData settings) => settings.googleId = Sent["token"];
}
