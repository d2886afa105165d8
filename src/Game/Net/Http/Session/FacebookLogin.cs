/*
 * Signs in with an access token and, on success, stores it as facebookId before the base class
 * requests the login.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class FacebookLogin : SignInRequest
{
    /// <summary>
    /// Kept here because the request itself carries the token only inside the enciphered bin.
    /// </summary>
    static string sent = "";

    public static void Request(string access_token, Action<ErrorCode>? failCallback)
    {
        sent = access_token;
        Ask<FacebookLogin>(new { access_token }, failCallback);
    }

    protected override void Remember() => SettingManager.Instance.settingData.facebookId = sent;

    internal static new void ResetStatics() => sent = "";
}
