/*
 * Registers a nickname with an access token, then signs in with the one-time password from the
 * reply.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class FacebookRegister : HttpHandler
{
    public string otp { get; set; } = "";

    protected override string[] Needed => ["otp"];

    public static void Request(string nickname, string access_token) =>
        HttpAgent.NEW.RequestAuth<FacebookRegister>(new() { ["nickname"] = nickname, ["access_token"] = access_token },
            null);

    public override void Succeed()
    {
        // The key must match the one that Request puts into the parameters.
        SettingManager.Instance.settingData.facebookId = Sent["access_token"];
        Login.Request(otp);
    }
}
