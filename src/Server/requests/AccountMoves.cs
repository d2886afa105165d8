namespace Fablemarch.Server;

/// <summary>A player ties his account to a platform, goes over to the one that the platform knows already, or begins anew.</summary>
[Answers("Game")]
static class AccountMoves
{
    public static object GuestToGoogle(Call call) => Link(call, Platform.Google, call.Text("token"));

    public static object GuestToFacebook(Call call) => Link(call, Platform.Facebook, call.Text("access_token"));

    public static object GuestToMoveGoogle(Call call) => Move(call, Platform.Google, call.Text("token"));

    public static object GuestToMoveFacebook(Call call) => Move(call, Platform.Facebook, call.Text("access_token"));

    public static object InitAccount(Call call)
    {
        long id = call.Account.Id;
        call.Accounts.Delete(id);
        call.Lines.End(id);
        call.Sessions.Forget(id);
        return new { init_time = Day.Text(call.Now) };
    }

    static object Link(Call call, string platform, string token)
    {
        string id = Platform.IdOf(call, token);
        if (call.Accounts.ByPlatform(platform, id) is { } other && other.Id != call.Account.Id) throw new Refusal(ErrorCode.ProofOfAnother, About(other));
        call.Account.Platforms[platform] = id;
        return new { change_time = Day.Text(call.Now) };
    }

    /// <summary>The account that is left stays with its other proofs, and without this machine.</summary>
    static object Move(Call call, string platform, string token)
    {
        if (call.Accounts.ByPlatform(platform, Platform.IdOf(call, token)) == null) throw new Refusal(ErrorCode.NoAccount);
        call.Accounts.Leave(call.Account.Id);
        call.Sessions.Forget(call.Account.Id);
        return new { change_time = Day.Text(call.Now) };
    }

    static object About(Account other) => new { last_login = Day.Text(other.LastLogin), nickname = other.Nickname, exp = other.Exp, count = 0, t_count = 0 };
}
