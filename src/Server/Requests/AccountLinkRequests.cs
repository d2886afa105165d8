namespace Fablemarch.Server;

/// <summary>
/// Links an account to a platform, switches to the account that is already linked there, or deletes the account.
/// </summary>
static class AccountLinkRequests
{
    public static object GuestToGoogle(RequestContext context) => Link(context, Platform.Google, context.Text("token"));

    public static object GuestToFacebook(RequestContext context) =>
        Link(context, Platform.Facebook, context.Text("access_token"));

    public static object GuestToMoveGoogle(RequestContext context) =>
        Move(context, Platform.Google, context.Text("token"));

    public static object GuestToMoveFacebook(RequestContext context) =>
        Move(context, Platform.Facebook, context.Text("access_token"));

    public static object InitAccount(RequestContext context)
    {
        context.DeleteAccount(context.Account.Id);
        return new { init_time = MessageTime.Write(context.Now) };
    }

    static object Link(RequestContext context, string platform, string token)
    {
        string id = Platform.IdOf(context, token);
        if (context.Accounts.ByPlatform(platform, id) is { } other && other.Id != context.Account.Id)
            throw new RequestRefusedException(ErrorCode.ProofOfAnother, Describe(other));
        context.Account.Platforms[platform] = id;
        return new { change_time = MessageTime.Write(context.Now) };
    }

    /// <summary>
    /// Signs the player out of the current account, so that the game can sign in to the platform's account. The current
    /// account is separated from this device.
    /// </summary>
    static object Move(RequestContext context, string platform, string token)
    {
        if (context.Accounts.ByPlatform(platform, Platform.IdOf(context, token)) == null)
            throw new RequestRefusedException(ErrorCode.NoAccount);
        context.Accounts.DetachFromDevice(context.Account.Id);
        context.Sessions.Forget(context.Account.Id);
        return new { change_time = MessageTime.Write(context.Now) };
    }

    static object Describe(Account other) =>
        new { last_login = MessageTime.Write(other.LastLogin), nickname = other.Nickname, exp = other.Exp, count = 0,
            t_count = 0 };
}
