/*
 * Registers and signs in players by their ID on a platform. The four public requests differ only
 * in the platform and in the parameter that holds the token, and pass both to Login or Register.
 * These turn the token into an ID through Platform.IdOf, look for an account with it and reply
 * with a password from AuthRequests. Login needs an existing account, Register needs that there is
 * none.
 */
namespace Fablemarch.Server;

/// <summary>
/// Requests to sign in with the account of an external platform. Only a development server accepts them, because this
/// server can't check the platform's tokens.
/// </summary>
static class PlatformAuthRequests
{
    public static object GoogleLogin(RequestContext context) =>
        Login(context, Platform.Google, context.Parameters<GoogleCredentials>().token);

    public static object FacebookLogin(RequestContext context) =>
        Login(context, Platform.Facebook, context.Parameters<FacebookCredentials>().access_token);

    public static object GoogleRegister(RequestContext context) =>
        Register(context, Platform.Google, context.Text("token"));

    public static object FacebookRegister(RequestContext context) =>
        Register(context, Platform.Facebook, context.Text("access_token"));

    static object Login(RequestContext context, string platform, string token)
    {
        // IdOf refuses with NoService before the lookup, so NoAccount only means that no account
        // has this ID.
        var account = context.Accounts.ByPlatform(platform, Platform.IdOf(context, token))
            ?? throw new RequestRefusedException(ErrorCode.NoAccount);
        return new { bin = context.Encipher("otp", AuthRequests.CreatePassword(context, account)) };
    }

    static object Register(RequestContext context, string platform, string token)
    {
        string id = Platform.IdOf(context, token);
        // This has to come before CreateAccount, so that a refused registration doesn't leave a
        // new account behind.
        if (context.Accounts.ByPlatform(platform, id) != null)
            throw new RequestRefusedException(ErrorCode.ProofOfAnother);
        var account = AuthRequests.CreateAccount(context);
        account.Platforms[platform] = id;
        return new { otp = AuthRequests.CreatePassword(context, account) };
    }

    sealed record GoogleCredentials(string token);

    sealed record FacebookCredentials(string access_token);
}
