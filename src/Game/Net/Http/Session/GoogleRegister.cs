/*
 * Registers a nickname with a token; success stores the token as googleId and passes the reply's
 * otp to Login.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class GoogleRegister : HttpHandler
{
    public string otp { get; set; } = "";

    /// <summary>
    /// Succeed relies on otp to sign in.
    /// </summary>
    protected override string[] Needed => ["otp"];

    public static void Request(string nickname, string token) =>
        HttpAgent.NEW.RequestAuth<GoogleRegister>(new() { ["nickname"] = nickname, ["token"] = token }, null);

    public override void Succeed()
    {
        SettingManager.Instance.settingData.googleId = Sent["token"];
        Login.Request(otp);
    }
}
