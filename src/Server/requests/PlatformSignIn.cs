namespace Fablemarch.Server;

/// <summary>
/// In by what a platform says of a player. Whoever runs a server for players asks the platform whether the token is true; here nobody can, so
/// only a server for development takes it at its word.
/// </summary>
[Answers("Auth")]
static class PlatformSignIn
{
    public static object GoogleLogin(Call call) => Login(call, Platform.Google, call.Parameters<Google>().token);

    public static object FacebookLogin(Call call) => Login(call, Platform.Facebook, call.Parameters<Facebook>().access_token);

    public static object GoogleRegister(Call call) => Register(call, Platform.Google, call.Text("token"));

    public static object FacebookRegister(Call call) => Register(call, Platform.Facebook, call.Text("access_token"));

    static object Login(Call call, string platform, string token)
    {
        var account = call.Accounts.ByPlatform(platform, Platform.IdOf(call, token)) ?? throw new Refusal(ErrorCode.NoAccount);
        return new { bin = call.Encipher("otp", SignIn.Password(call, account)) };
    }

    static object Register(Call call, string platform, string token)
    {
        string id = Platform.IdOf(call, token);
        if (call.Accounts.ByPlatform(platform, id) != null) throw new Refusal(ErrorCode.ProofOfAnother);
        var account = SignIn.NewPlayer(call);
        account.Platforms[platform] = id;
        return new { otp = SignIn.Password(call, account) };
    }

    sealed record Google(string token);

    sealed record Facebook(string access_token);
}
