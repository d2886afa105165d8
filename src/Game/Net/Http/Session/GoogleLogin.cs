/*
 * Signs in with a token, which waits in a static field until success lets Remember store it as
 * googleId.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class GoogleLogin : SignInRequest
{
    static string sent = "";

    public static void Request(string token, Action<ErrorCode>? failCallback)
    {
        // Must be set before Ask, since Remember reads it later.
        sent = token;
        Ask<GoogleLogin>(new { token }, failCallback);
    }

    protected override void Remember() => SettingManager.Instance.settingData.googleId = sent;

    internal static new void ResetStatics() => sent = "";
}
